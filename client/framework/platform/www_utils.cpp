/*
 * Builds web requests by method, adds JSON and cookie headers, sends on demand and reads answers
 * back as JSON. The factories only create a request; nothing goes out until it is sent.
 */
#include "client/framework/platform/www_utils.h"

namespace Kesmar {

using Engine::WebRequest;

WWWUtils::Request WWWUtils::Get(const std::string& url) { return std::make_shared<WebRequest>("GET", url); }
WWWUtils::Request WWWUtils::Post(const std::string& url, std::string body) {
    return std::make_shared<WebRequest>("POST", url, std::move(body));
}
WWWUtils::Request WWWUtils::Put(const std::string& url, std::string body) {
    return std::make_shared<WebRequest>("PUT", url, std::move(body));
}
WWWUtils::Request WWWUtils::Delete(const std::string& url, std::string body) {
    return std::make_shared<WebRequest>("DELETE", url, std::move(body));
}

WWWUtils::Request WWWUtils::AsJson(Request request) {
    request->setHeader("Content-Type", "application/json");
    return request;
}

// Joins the pairs with semicolons: a = 1 and b = 2 become "a=1;b=2". An empty table still sets the
// header, with empty text.
void WWWUtils::SetCookies(WebRequest& request, const ContentTable& cookies) {
    std::string header;
    for (const auto& [name, value] : cookies.Entries()) {
        if (!header.empty()) header += ';';
        header += name + "=" + value.ToText();
    }
    request.setHeader("Cookie", header);
}

void WWWUtils::SendSync(WebRequest& request) {
    request.sendAndWait([] {});
}

// The callback runs inside this call, on whatever beat sendAndWait gives it, so capturing by
// reference is enough.
void WWWUtils::SendSync(WebRequest& request, const std::function<void(float)>& onProgress) {
    request.sendAndWait([&] { onProgress(request.progress()); });
}

std::optional<Base::JsonDocument> WWWUtils::DeserializeJsonResponse(const WebRequest& request) {
    try {
        Base::JsonDocument document(request.answer());
        // An answer of plain null parses well but counts as none, so a caller that gets a document
        // has a root with content.
        if (document.root().isNull()) return {};
        return document;
    } catch (const Base::JsonError&) {
        return {};
    }
}

} // namespace Kesmar
