namespace Foundation;

/// <summary>The layout of a phone's on-screen keyboard.</summary>
public enum KeyboardType
{
    Default = 0,
    NumberPad = 1,
    DecimalPad = 2,
    Alphabet = 3,
    Email = 4,
    Password = 5,
}
