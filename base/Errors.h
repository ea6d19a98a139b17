// The project's exceptions. Any code may throw them, but they are caught only at boundaries: one table file, one frame
// stage, one component callback, one message handler, one routine step, one script call, and in tools one turn.
#pragma once

#include <stdexcept>

namespace hc {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// A text can't be read as what it should be: a number, an enumeration's member, a file's structure.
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
