holdfast_sources(playtest_sources tools/playtest)
holdfast_program(holdfast_playtest game_pch tools/playtest/main.cpp ${playtest_sources})
target_link_options(holdfast_playtest PRIVATE -rdynamic)
