namespace Art.Music;

/// <summary>The instruments that suit the game, by their numbers in the sound font.</summary>
enum Sounds
{
    Glockenspiel = 9,
    Marimba = 12,
    Xylophone = 13,
    Guitar = 24,
    MutedGuitar = 28,
    Bass = 32,
    PluckedBass = 33,
    Pizzicato = 45,
    Harp = 46,
    Timpani = 47,
    Strings = 48,
    Trombone = 57,
    Brass = 61,
    Clarinet = 71,
    Flute = 73,
    Pad = 89,
    Kalimba = 108,
    SteelDrum = 114,
}

/// <summary>The MIDI notes of the drum channel.</summary>
static class Drum
{
    public const int Kick = 36, Stick = 37, Snare = 38, Clap = 39, HiHat = 42, OpenHat = 46, Cymbal = 49,
        HighConga = 63, LowConga = 64, Shaker = 70, WoodBlock = 76, Triangle = 81;
}
