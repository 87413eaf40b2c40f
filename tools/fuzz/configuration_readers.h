#pragma once

#include <string_view>

/// Takes NAME=TEXT for a game parameter that holds a document or a list. The parameter gets that text, as it would from
/// the server, and whoever reads it is made anew and asked what the game asks of it.
void ReadConfiguration(std::string_view assignment);
