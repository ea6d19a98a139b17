// The one family of exceptions. They are thrown freely and caught only at the fences: one table file, one
// frame stage, one message handler, one routine step, one script call, and in tools one turn.
#pragma once

#include <stdexcept>

namespace hc {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// A text that does not say what it should: a number, an enumeration's member, a file's structure.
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

// Something that must be there is not, or is no longer alive.
class MissingError : public Error {
public:
    using Error::Error;
};

}  // namespace hc
