// Requests to servers. Tests put a scripted server in the place of the network.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Service.h"
#include "engine/core/Task.h"

namespace engine {

struct HttpRequest {
    std::string url;
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::string body = {};
    float timeout = 30;                          // seconds for all of it, redirects included
    std::size_t largestAnswer = 4 << 20;         // bytes, counted unpacked and with its headers
    std::function<void(float)> onProgress = {};  // 0 to 1, at most once a frame, if the server says how much there is
};

struct HttpAnswer {
    int status = 0;     // 0 when no whole answer came
    std::string error;  // why, in that case
    std::string body;
    bool isTooLarge = false;  // that is why
    bool IsOk() const { return status >= 200 && status < 300; }
};

class Http : public Service<Http> {
public:
    virtual ~Http() = default;
    virtual Task<HttpAnswer> Send(HttpRequest request) = 0;
    virtual void Poll() {}                             // the loop, once a frame
    virtual bool IsReachable() const { return true; }  // the device has a network at all
    virtual int Pending() const { return 0; }
};

// The real one. Certificates are checked, with the device's authorities or those of a PEM file; a redirect to another host is
// not followed.
std::unique_ptr<Http> MakeHttp(const std::string& authorities = "");

}  // namespace engine
