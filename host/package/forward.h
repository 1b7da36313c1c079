// For headers that only pass these on: package.h and journal.h reach who works with them.
#pragma once

namespace package
{

class Journal;
class Package;
class Part;
class TagStore;
struct OpenFailure;
struct Relationship;
enum class SaveKind;

} // namespace package
