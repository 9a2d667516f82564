#pragma once

#include "base/fields.h"
#include "client/framework/support/value.h"
#include "engine/web/web_request.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Kesmar {

// Makes web requests, which the caller sends. Bodies are bytes in a string, objects go as JSON.
class WWWUtils {
public:
    using Request = std::shared_ptr<Engine::WebRequest>;
    using Headers = std::vector<std::pair<std::string, std::string>>;

    static Request Get(const std::string& url);
    static Request GetTexture(const std::string& url) { return Get(url); } // see `WebRequest::texture`
    static Request Post(const std::string& url, std::string body);
    static Request Put(const std::string& url, std::string body);
    static Request Delete(const std::string& url, std::string body);

    template<class T> static Request PostJson(const std::string& url, const T& object, const Headers& headers = {}) {
        const Request request = AsJson(Post(url, Base::toJson(object)));
        for (const auto& [name, value] : headers) request->setHeader(name, value);
        return request;
    }
    template<class T> static Request PutJson(const std::string& url, const T& object) {
        return AsJson(Put(url, Base::toJson(object)));
    }
    template<class T> static Request DeleteJson(const std::string& url, const T& object) {
        return AsJson(Delete(url, Base::toJson(object)));
    }

    static void SetCookies(Engine::WebRequest& request, const ContentTable& cookies);

    // For tools: these come back when the request is done.
    static void SendSync(Engine::WebRequest& request);
    static void SendSync(Engine::WebRequest& request, const std::function<void(float)>& onProgress);

    // None when the answer is no JSON, or none that fits.
    static std::optional<Base::JsonDocument> DeserializeJsonResponse(const Engine::WebRequest& request);
    template<class T> static std::optional<T> DeserializeJsonResponse(const Engine::WebRequest& request) {
        try {
            return Base::fromJson<std::optional<T>>(request.answer());
        } catch (const Base::JsonError&) {
            return {};
        }
    }

private:
    static Request AsJson(Request request);
};

} // namespace Kesmar
