#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "services/backend/transport/http_headers.h"

namespace engine {
class Fields;
}

namespace backend {

// Base of every answer of the backend. A call that fails answers with one too, so callers branch and never catch. A derived
// answer describes its own members only.
class BaseResponse {
public:
    virtual ~BaseResponse() = default;

    bool WasError = false;
    int StatusCode = 0;        // 0 when no answer came, or none that could be read
    std::string ErrorMessage;  // the answer's body, when the backend has refused the request
    std::string ResponseContentType;
    HttpHeaders Headers;

    template <std::derived_from<BaseResponse> T>
    static T BuildErrorResponse(int statusCode, std::string errorMessage) {
        T response;
        BaseResponse& base = response;
        base.WasError = true;
        base.StatusCode = statusCode;
        base.ErrorMessage = std::move(errorMessage);
        base.ConvertToError(base.ErrorMessage);
        return response;
    }

    // The answer to a call that isn't sent, because the client is offline.
    template <std::derived_from<BaseResponse> T>
    static T Offline() {
        return BuildErrorResponse<T>(0, "Client is offline, impossible to perform the request!");
    }

protected:
    // Called for answers that have error members of their own.
    virtual void ConvertToError(const std::string&) {}
};

// The answer of calls whose body doesn't matter.
class SimpleResponse : public BaseResponse {
public:
    void Describe(engine::Fields&) {}
};

struct GenericLink {
    std::string rel;
    std::string href;

    void Describe(engine::Fields& f);
    std::string ToString() const { return rel + ": " + href; }
    bool operator==(const GenericLink&) const = default;
};

// The address of the first link of that relation; empty when there is none.
std::string FindHref(const std::vector<GenericLink>& links, std::string_view rel);

// The answer to a call of a route by its key. It has only the links; the resource itself goes into the DataStore.
class ResponseLinks : public BaseResponse {
public:
    std::vector<GenericLink> links;

    void Describe(engine::Fields& f);
};

// Base of the answers whose refusals name their reasons.
class BaseResponseWithErrors : public BaseResponse {
public:
    struct Error {
        int clientCode = 0;
        std::string detail;
        int status = 0;

        void Describe(engine::Fields& f);
    };

    std::vector<Error> Errors;

    std::optional<Error> GetFirstError() const { return Errors.empty() ? std::nullopt : std::optional(Errors.front()); }

protected:
    void ConvertToError(const std::string& errorMessage) override;
};

// How another answer went, without its content.
class ProxyResponse {
public:
    explicit ProxyResponse(const BaseResponse& parent)
        : WasError(parent.WasError), StatusCode(parent.StatusCode), ErrorMessage(parent.ErrorMessage) {}

    bool WasError;
    int StatusCode;
    std::string ErrorMessage;
};

// The data that a service has made of the backend's answer, and how that answer went. After an error the data is empty.
template <class T>
class DataResponse : public ProxyResponse {
public:
    DataResponse(T data, const BaseResponse& parent) : ProxyResponse(parent), Data(parent.WasError ? T() : std::move(data)) {}

    T Data;
};

}  // namespace backend
