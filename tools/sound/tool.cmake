holdfast_sources(sound_sources tools/sound)
holdfast_program(holdfast_sound game_pch tools/sound/main.cpp ${sound_sources})
