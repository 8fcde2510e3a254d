#include "engine/net/Http.h"

#include <algorithm>
#include <chrono>
#include <string_view>

#include <curl/curl.h>

#include "engine/platform/Device.h"

namespace engine {

namespace {

template <auto Free>
struct FreeBy {
    void operator()(auto* handle) const { Free(handle); }
};

std::string HostOf(const char* address) {
    const std::unique_ptr<CURLU, FreeBy<curl_url_cleanup>> url(curl_url());
    char* host = nullptr;
    if (curl_url_set(url.get(), CURLUPART_URL, address, 0) == CURLUE_OK) curl_url_get(url.get(), CURLUPART_HOST, &host, 0);
    const std::string copy = host ? host : "";
    curl_free(host);
    return copy;
}

struct Transfer {
    using Time = std::chrono::steady_clock;

    HttpRequest request;
    const Time::time_point begin = Time::now();
    HttpAnswer answer;
    Completion<HttpAnswer> done;
    std::unique_ptr<CURL, FreeBy<curl_easy_cleanup>> curl{curl_easy_init()};
    std::unique_ptr<curl_slist, FreeBy<curl_slist_free_all>> headers;
    char error[CURL_ERROR_SIZE] = "";
    int redirects = 0;
    std::size_t received = 0;

    Transfer(HttpRequest sent, const std::string& authorities) : request(std::move(sent)) {
        CURL* handle = curl.get();
        if (!authorities.empty()) curl_easy_setopt(handle, CURLOPT_CAINFO, authorities.c_str());
        // The file of authorities is read once. With a folder beside it, each connection would take two frames to read all again.
        curl_easy_setopt(handle, CURLOPT_CAPATH, nullptr);
        curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        SetTimeLeft();
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // else its end waits for a name that is still being looked up
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, error);
        curl_easy_setopt(handle, CURLOPT_PRIVATE, this);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
        curl_easy_setopt(
            handle, CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, void* transfer) {
                auto& self = *static_cast<Transfer*>(transfer);
                const std::size_t taken = self.Take(size);
                self.answer.body.append(data, taken);
                return taken;
            });
        curl_easy_setopt(handle, CURLOPT_HEADERDATA, this);
        curl_easy_setopt(
            handle, CURLOPT_HEADERFUNCTION,
            +[](char*, std::size_t, std::size_t size, void* transfer) { return static_cast<Transfer*>(transfer)->Take(size); });
        if (request.method == "HEAD") {
            curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
        } else if (request.method != "GET") {
            curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
            curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        }
        for (const auto& [name, value] : request.headers) {
            // With a colon, curl would leave out one without a value.
            const std::string line = name + (value.empty() ? ";" : ": " + value);
            headers.reset(curl_slist_append(headers.release(), line.c_str()));
        }
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers.get());
    }

    void SetTimeLeft() {
        const std::chrono::duration<float, std::milli> passed = Time::now() - begin;
        const long left = long(request.timeout * 1000 - passed.count());
        curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT_MS, std::max(1L, left));  // 0 would stand for no end
    }

    // How much of what has come is taken; less than all ends the transfer.
    std::size_t Take(std::size_t size) {
        received += size;
        return IsTooLarge() ? 0 : size;
    }
    bool IsTooLarge() const { return received > request.largestAnswer; }

    // Whether the answer sends us on to another place on the same host, and not from a safe connection to an open one.
    bool FollowRedirect() {
        constexpr int kMostRedirects = 5;
        char* target = nullptr;
        curl_easy_getinfo(curl.get(), CURLINFO_REDIRECT_URL, &target);
        const bool isReading = request.method == "GET" || request.method == "HEAD";
        if (!target || !isReading || ++redirects > kMostRedirects) return false;
        const bool isUnsafe = request.url.starts_with("https:") && !std::string_view(target).starts_with("https:");
        if (isUnsafe || HostOf(target) != HostOf(request.url.c_str())) return false;
        request.url = target;
        answer = {};
        curl_easy_setopt(curl.get(), CURLOPT_URL, request.url.c_str());
        SetTimeLeft();
        return true;
    }

    void TellProgress() const {
        curl_off_t size = 0;
        if (!request.onProgress) return;
        curl_easy_getinfo(curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
        if (size > 0) request.onProgress(std::min(float(double(answer.body.size()) / double(size)), 1.0f));
    }

    void Complete(CURLcode result) {
        long status = 0;
        if (result == CURLE_OK)
            curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        else
            answer = {0,
                      IsTooLarge() ? "the answer is too large"
                      : *error     ? error
                                   : curl_easy_strerror(result),
                      "", IsTooLarge()};
        answer.status = int(status);
        done.Set(std::move(answer));
    }
};

class CurlHttp : public Http {
public:
    explicit CurlHttp(std::string authorities) : _authorities(std::move(authorities)) {}
    ~CurlHttp() override {
        for (const auto& transfer : _transfers) curl_multi_remove_handle(_multi.get(), transfer->curl.get());
    }

    Task<HttpAnswer> Send(HttpRequest request) override {
        auto& transfer = _transfers.emplace_back(std::make_unique<Transfer>(std::move(request), _authorities));
        curl_multi_add_handle(_multi.get(), transfer->curl.get());
        return transfer->done.GetTask();
    }

    void Poll() override {
        if (_transfers.empty()) return;
        int running = 0, left = 0;
        curl_multi_perform(_multi.get(), &running);
        for (std::size_t i = 0; i < _transfers.size(); ++i) _transfers[i]->TellProgress();  // who hears it may send more
        while (const CURLMsg* message = curl_multi_info_read(_multi.get(), &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            const CURLcode result = message->data.result;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            curl_multi_remove_handle(_multi.get(), transfer->curl.get());
            if (result == CURLE_OK && transfer->FollowRedirect()) {
                curl_multi_add_handle(_multi.get(), transfer->curl.get());
                continue;
            }
            transfer->Complete(result);
            std::erase_if(_transfers, [&](const auto& each) { return each.get() == transfer; });
        }
    }

    bool IsReachable() const override { return device::HasNetwork(); }
    int Pending() const override { return int(_transfers.size()); }

private:
    const std::string _authorities;
    std::unique_ptr<CURLM, FreeBy<curl_multi_cleanup>> _multi{curl_multi_init()};
    std::vector<std::unique_ptr<Transfer>> _transfers;
};

}  // namespace

std::unique_ptr<Http> MakeHttp(const std::string& authorities) { return std::make_unique<CurlHttp>(authorities); }

}  // namespace engine
