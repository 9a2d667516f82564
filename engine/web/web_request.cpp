#include "engine/web/web_request.h"

#include "engine/log/log.h"
#include "engine/loop/background.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cctype>
#include <curl/curl.h>
#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace Engine {

static bool isSameName(std::string_view one, std::string_view other) {
    return std::equal(one.begin(), one.end(), other.begin(), other.end(),
                      [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
}

static WebAnswer failure(std::string error, int status = 0) { return {.status = status, .error = std::move(error)}; }
static WebAnswer aborted() { return failure("Request aborted"); }

namespace {

// The part of an address that says who is asked.
struct Origin {
    std::string scheme, host, port;

    explicit Origin(const std::string& address) {
        const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
        if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return;
        const auto part = [&](CURLUPart which) {
            char* text = nullptr;
            curl_url_get(url.get(), which, &text, CURLU_DEFAULT_PORT);
            const std::string copy = text ? text : "";
            curl_free(text);
            return copy;
        };
        scheme = part(CURLUPART_SCHEME);
        host = part(CURLUPART_HOST);
        port = part(CURLUPART_PORT);
    }
    bool isThisDevice() const {
        const bool isNumber = host.find_first_not_of("0123456789.") == host.npos;
        return host == "localhost" || host == "[::1]" || (isNumber && host.starts_with("127."));
    }
    bool isSafe() const { return scheme == "https" || (scheme == "http" && isThisDevice()); }
    bool operator==(const Origin&) const = default;
};

template<auto free> struct Free {
    template<class T> void operator()(T* thing) const { free(thing); }
};
using Easy = std::unique_ptr<CURL, Free<curl_easy_cleanup>>;
using Multi = std::unique_ptr<CURLM, Free<curl_multi_cleanup>>;
using List = std::unique_ptr<curl_slist, Free<curl_slist_free_all>>;

} // namespace

// A request on its way through the network.
class WebRequest::Transfer {
public:
    Transfer(WebRequest& request, CURLM* multi);
    ~Transfer() { curl_multi_remove_handle(m_multi, m_easy.get()); }
    Transfer(const Transfer&) = delete;

    // Both give the answer, if it stands.
    std::optional<WebAnswer> ask(const std::string& address, const std::string& method);
    std::optional<WebAnswer> take(CURLcode result);

private:
    template<class Value> void set(CURLoption option, Value value) { curl_easy_setopt(m_easy.get(), option, value); }
    void setHeaders(bool isSameOrigin);
    bool takeHeader(std::string_view line);
    bool takeBody(std::string_view part);

    WebRequest& m_request;
    CURLM* const m_multi;
    const Easy m_easy{curl_easy_init()};
    List m_headers;
    std::string m_method, m_address;
    int m_redirects = 0;
    std::size_t m_size = 0;
    std::ofstream m_file;
    WebAnswer m_answer;
};

WebRequest::Transfer::Transfer(WebRequest& request, CURLM* multi) : m_request(request), m_multi(multi) {
    set(CURLOPT_PRIVATE, &request);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_BUFFERSIZE, 512L << 10); // it is read only once a frame
    set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
    set(CURLOPT_HEADERDATA, this);
    set(
        CURLOPT_HEADERFUNCTION, +[](char* line, std::size_t, std::size_t size, void* self) {
            return static_cast<Transfer*>(self)->takeHeader({line, size}) ? size : 0;
        });
    set(CURLOPT_WRITEDATA, this);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* part, std::size_t, std::size_t size, void* self) {
            return static_cast<Transfer*>(self)->takeBody({part, size}) ? size : 0;
        });
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, &request);
    set(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* request, curl_off_t toGet, curl_off_t got, curl_off_t toPut, curl_off_t put) {
            const auto share = [](curl_off_t done, curl_off_t all) { return all > 0 ? float(done) / float(all) : 0; };
            static_cast<WebRequest*>(request)->m_uploaded = share(put, toPut);
            static_cast<WebRequest*>(request)->m_downloaded = share(got, toGet);
            return 0;
        });
}

std::optional<WebAnswer> WebRequest::Transfer::ask(const std::string& address, const std::string& method) {
    const Origin origin(address), first(m_request.address);
    if (!origin.isSafe() || (first.scheme == "https" && origin.scheme != "https")) {
        return failure("Only secure connections are made to other devices: " + address);
    }
    m_address = address;
    m_method = method;
    set(CURLOPT_URL, m_address.c_str());
    // A proxy named in the environment would read what goes to this device in the clear.
    set(CURLOPT_PROXY, origin.isThisDevice() ? "" : static_cast<const char*>(nullptr));
    const bool hasBody = method != "GET" && (!m_request.body.empty() || method == "POST" || method == "PUT");
    if (hasBody) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(m_request.body.size()));
        set(CURLOPT_POSTFIELDS, m_request.body.data());
    } else {
        set(CURLOPT_HTTPGET, 1L);
    }
    set(CURLOPT_CUSTOMREQUEST, m_method.c_str());
    setHeaders(origin == first);
    curl_multi_add_handle(m_multi, m_easy.get());
    return std::nullopt;
}

// What the caller has set may be secret: a redirection does not carry it elsewhere.
void WebRequest::Transfer::setHeaders(bool isSameOrigin) {
    curl_slist* list = nullptr;
    const auto add = [&](const std::string& line) { list = curl_slist_append(list, line.c_str()); };
    set(CURLOPT_ACCEPT_ENCODING, ""); // all that can be decoded
    bool hasType = false;
    for (const auto& [name, value] : m_request.m_headers) {
        if (!isSameOrigin) break;
        if (isSameName(name, "Accept-Encoding")) {
            set(CURLOPT_ACCEPT_ENCODING, value.c_str()); // else the answer would not be decoded
        } else {
            add(value.empty() ? name + ";" : name + ": " + value);
        }
        hasType = hasType || isSameName(name, "Content-Type");
    }
    if (!hasType) add("Content-Type:"); // none instead of a wrong one
    add("Expect:");
    set(CURLOPT_HTTPHEADER, list);
    m_headers.reset(list);
}

bool WebRequest::Transfer::takeHeader(std::string_view line) {
    while (!line.empty() && std::isspace(std::uint8_t(line.back()))) line.remove_suffix(1);
    if (line.starts_with("HTTP/")) { // another answer begins, behind a redirection or a "100 Continue"
        m_answer = {.error = std::string(line)};
        m_size = 0;
    } else if (const std::size_t colon = line.find(':'); colon != line.npos) {
        std::string_view value = line.substr(colon + 1);
        while (!value.empty() && std::isspace(std::uint8_t(value.front()))) value.remove_prefix(1);
        m_answer.headers.emplace_back(line.substr(0, colon), value);
    }
    return true;
}

bool WebRequest::Transfer::takeBody(std::string_view part) {
    const bool hasFile = !m_request.file.empty();
    const std::size_t usual = hasFile ? 512u << 20 : 64u << 20;
    m_size += part.size();
    if (m_size > (m_request.maxAnswer ? m_request.maxAnswer : usual)) return false;
    if (!hasFile) {
        m_answer.body += part;
        return true;
    }
    if (!m_file.is_open()) m_file.open(m_request.file + ".part", std::ios::binary);
    return bool(m_file.write(part.data(), std::streamsize(part.size())));
}

static bool isTlsFailure(CURLcode result) {
    switch (result) {
    case CURLE_SSL_CONNECT_ERROR:
    case CURLE_SSL_CERTPROBLEM:
    case CURLE_SSL_CIPHER:
    case CURLE_SSL_CACERT_BADFILE:
    case CURLE_SSL_CRL_BADFILE:
    case CURLE_SSL_ISSUER_ERROR:
    case CURLE_SSL_INVALIDCERTSTATUS:
    case CURLE_PEER_FAILED_VERIFICATION:
        return true;
    default:
        return false;
    }
}

std::optional<WebAnswer> WebRequest::Transfer::take(CURLcode result) {
    curl_multi_remove_handle(m_multi, m_easy.get());
    long status = 0;
    const char* redirection = nullptr;
    curl_easy_getinfo(m_easy.get(), CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(m_easy.get(), CURLINFO_REDIRECT_URL, &redirection);

    const std::string part = m_request.file + ".part";
    const bool isStored = m_file.is_open() && (m_file.close(), m_file.good());
    std::error_code ignored;
    if (result != CURLE_OK || redirection) std::filesystem::remove(part, ignored);

    if (isTlsFailure(result)) return failure("Unable to complete SSL connection", NotSecure);
    if (result == CURLE_OPERATION_TIMEDOUT) return aborted();
    if (result == CURLE_WRITE_ERROR) return failure("The answer is too long or cannot be stored", int(status));
    if (result != CURLE_OK) return failure(curl_easy_strerror(result));
    if (redirection) {
        if (++m_redirects > 5) return failure("Too many redirections", int(status));
        const bool becomesGet = status == 303 || (status < 303 && m_method == "POST");
        return ask(std::string(redirection), becomesGet ? "GET" : m_method);
    }
    if (isStored) std::filesystem::rename(part, m_request.file, ignored);
    if (ignored) return failure("The answer cannot be stored", int(status));
    m_answer.status = int(status);
    if (status < 400) m_answer.error.clear();
    return std::move(m_answer);
}

// Requests that run at the same time.
class WebRequest::Transfers {
public:
    void add(std::shared_ptr<WebRequest> request) { m_running.push_back(std::move(request)); }
    void step();
    bool wait(int milliseconds) const; // for news from the network; false when there were none
    bool isBusy() const {
        return std::any_of(m_running.begin(), m_running.end(), [](const auto& one) { return bool(one->m_transfer); });
    }

private:
    std::optional<WebAnswer> begin(WebRequest& request);

    const Multi m_multi{curl_multi_init()};
    std::vector<std::shared_ptr<WebRequest>> m_running;
};

namespace {
PerRun<WebRequest::Server> server;
}
void WebRequest::setServer(Server answers) { *server = std::move(answers); }

std::optional<WebAnswer> WebRequest::Transfers::begin(WebRequest& request) {
    if (*server) return (*server)(request);
    if (request.m_transfer) return std::nullopt;
    request.m_transfer = std::make_unique<Transfer>(request, m_multi.get());
    return request.m_transfer->ask(request.address, request.method);
}

void WebRequest::Transfers::step() {
    for (std::size_t i = 0; i < m_running.size(); ++i) { // the server of a test may send others
        WebRequest& request = *m_running[i];
        const bool isLate = request.m_end > 0 && Time::real() >= request.m_end;
        auto answer = request.m_isAborted || isLate ? aborted() : begin(request);
        if (answer) request.finish(std::move(*answer));
    }
    int count = 0;
    curl_multi_perform(m_multi.get(), &count);
    while (const CURLMsg* news = curl_multi_info_read(m_multi.get(), &count)) {
        const CURLcode result = news->data.result;
        WebRequest* request = nullptr;
        curl_easy_getinfo(news->easy_handle, CURLINFO_PRIVATE, &request);
        if (auto answer = request->m_transfer->take(result)) request->finish(std::move(*answer));
    }
    std::erase_if(m_running, [](const auto& request) { return request->isDone(); });
}

bool WebRequest::Transfers::wait(int milliseconds) const {
    int news = 0;
    curl_multi_poll(m_multi.get(), nullptr, 0, milliseconds, &news);
    return news > 0;
}

// Requests

WebRequest::WebRequest(std::string method, std::string address, std::string body)
    : method(std::move(method)), address(std::move(address)), body(std::move(body)) {}
WebRequest::~WebRequest() = default;

void WebRequest::setHeader(std::string_view name, std::string_view value) {
    constexpr std::string_view Breaks("\r\n\0", 3);
    if (name.empty() || name.find_first_of(Breaks) != name.npos || name.find(':') != name.npos ||
        value.find_first_of(Breaks) != value.npos) {
        throw std::invalid_argument("A header cannot be sent: " + std::string(name));
    }
    const auto same = std::find_if(m_headers.begin(), m_headers.end(),
                                   [&](const auto& header) { return isSameName(header.first, name); });
    if (same != m_headers.end()) {
        same->second = value;
    } else {
        m_headers.emplace_back(name, value);
    }
}

WebRequest::Transfers& WebRequest::all() {
    static PerRun<Transfers> made;
    return *made;
}

void WebRequest::send() {
    if (timeout > 0) m_end = Time::real() + double(timeout);
    all().add(shared_from_this());
}

void WebRequest::sendAndWait(Base::FunctionRef<void()> meanwhile) {
    Transfers own;
    own.add(shared_from_this());
    for (own.step(); !isDone(); own.step()) {
        meanwhile();
        own.wait(10);
    }
}

void WebRequest::abort() { m_isAborted = true; }

void WebRequest::step() {
    all().step();
    if (!Background::isWaitedFor()) return;
    for (int silent = 0; silent < 10 && all().isBusy(); all().step()) {
        silent = all().wait(100) ? 0 : silent + 1;
    }
}

void WebRequest::finish(WebAnswer answer) {
    m_answer = std::move(answer);
    m_uploaded = m_downloaded = 1;
    m_transfer.reset();
    AsyncOp::finish();
}

std::string_view WebRequest::answerHeader(std::string_view name) const {
    for (const auto& [other, value] : m_answer.headers) {
        if (isSameName(other, name)) return value;
    }
    return {};
}

Ref<Texture> WebRequest::texture() const { return Texture::decode(address, answer()); }

} // namespace Engine
