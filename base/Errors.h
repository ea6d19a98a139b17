// The project's exceptions. Any code may throw them. Usually only the code that starts a larger step catches them, so
// an exception ends only that step: reading a table file, a stage of the frame, a component's callback, a message
// handler, a coroutine, or a script's call. In a headless match it ends the current turn.
#pragma once

#include <stdexcept>

namespace hc {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// A text doesn't have the expected format: for example, it isn't a number, or not the name of an enumeration's member.
class FormatError : public Error {
public:
    using Error::Error;
};

// A value that the called function can't work with.
class ArgumentError : public Error {
public:
    using Error::Error;
};

// A value outside its bounds.
class RangeError : public ArgumentError {
public:
    using ArgumentError::ArgumentError;
};

class DivideByZeroError : public Error {
public:
    using Error::Error;
};

// A required object doesn't exist, or no longer does.
class MissingError : public Error {
public:
    using Error::Error;
};

}  // namespace hc
