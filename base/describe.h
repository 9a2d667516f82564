#pragma once

// Lets a type say its members once: BOOST_DESCRIBE_STRUCT(Type, (bases), (members)) behind a struct,
// BOOST_DESCRIBE_CLASS(Type, (bases), (public), (protected), (private)) inside a class, and
// BOOST_DESCRIBE_ENUM(Enum, names...) behind an enumeration. `fields.h` makes the run-time table from it.
#include <boost/describe.hpp>
