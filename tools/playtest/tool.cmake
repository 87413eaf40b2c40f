holdfast_sources(playtest_sources tools/playtest tools/sound)
holdfast_program(holdfast_playtest game_pch tools/playtest/main.cpp ${playtest_sources})
target_include_directories(holdfast_playtest PRIVATE tools)
target_link_options(holdfast_playtest PRIVATE -rdynamic)
