namespace Core.Gameplay;

/// <summary>The kinds of toys. Their names and numbers are part of what is saved and sent.</summary>
public enum ObstacleType
{
    None = 0,
    Can = 1,
    JamJar = 2,
    Stone = 3,
    Box = 4,
    Ice = 5,
    Wormhole = 6,
    Tnt = 7,
    Wood = 8,
    ColorBox = 9,
    Column = 10,
    Bouncer = 11,
    BlueMagnet = 12,
    RedMagnet = 13,
    Pinata = 14,
    Pumpkin = 15,
}
