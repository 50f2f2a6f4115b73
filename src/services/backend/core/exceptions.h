#pragma once

#include <string>

#include "engine/base/log.h"

namespace backend {

// The route table has no route of that key.
class GMMissingURLException : public engine::Error {
public:
    using Error::Error;
};

// A request lacks what it needs to be authenticated.
class MiddlewareException : public engine::Error {
public:
    using Error::Error;
};

// A request couldn't be sent, or its answer is of no use.
class GMAPIException : public engine::Error {
public:
    explicit GMAPIException(const std::string& message, int statusCode = 0) : Error(message), StatusCode(statusCode) {}

    int StatusCode;
    std::string Domain;
    std::string Path;
    std::string InnerMessage;  // the message of the error that caused this one
};

class GMVersionConflictException : public engine::Error {
public:
    GMVersionConflictException() : Error("API rejected a patch as the client presented an old version (update first)") {}
};

}  // namespace backend
