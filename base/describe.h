#pragma once

// Lets a type say its members once: BOOST_DESCRIBE_STRUCT(Type, (bases), (members)) behind a struct,
// BOOST_DESCRIBE_CLASS(Type, (bases), (public), (protected), (private)) inside a class, and
// BOOST_DESCRIBE_ENUM(Enum, names...) behind an enumeration. `fields.h` makes the run-time table from it.
#include <boost/describe.hpp>

// A table is compiled in every source that needs it, with the tables of all its members. A large record has that done
// once: its header ends with the first line, its source with the second.
//   extern template const Base::Record& Base::recordOf<Core::GameShared::LevelConfiguration>();
//   template const Base::Record& Base::recordOf<Core::GameShared::LevelConfiguration>();
namespace Base {
class Record;
template<class T> const Record& recordOf();
} // namespace Base
