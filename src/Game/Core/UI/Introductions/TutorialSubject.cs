namespace Core.UI;

/// <summary>What an introduction is about. The names are part of saved keys, and match those of the kinds of toys.</summary>
public enum TutorialSubject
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
    TableRotating = 15,
    TableMovingHorizontal = 16,
    Propeller = 17,
    TableMovingVertical = 18,
    Hammer = 19,
    WoodenBox = 20,
    PiggyBox = 21,
    MultiStage = 22,
    Pumpkin = 23,
    Rope = 24,
    WreckingBall = 25,
}
