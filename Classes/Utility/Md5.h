// The MD5 digest that tables, file lists and the account service use.
#pragma once

#include <string>
#include <string_view>

std::string md5Hex(std::string_view bytes); // 32 lower-case hexadecimal digits
