namespace Foundation;

/// <summary>Which keys a phone offers for a line of text.</summary>
public enum KeyboardType
{
    Default = 0,
    NumberPad = 1,
    DecimalPad = 2,
    Alphabet = 3,
    Email = 4,
    Password = 5,
}
