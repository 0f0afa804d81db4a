// How GoogleTest prints a record. The tests' precompiled header has it, so every file of theirs prints alike.
#pragma once

#include "Utility/record_dump.h"

#include <ostream>

template <Cmessage T> void PrintTo(const T& record, std::ostream* out) { *out << RecordDump::of(record); }
