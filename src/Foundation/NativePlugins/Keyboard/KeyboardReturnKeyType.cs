namespace Foundation;

/// <summary>What a phone's keyboard says on the key that ends the line.</summary>
public enum KeyboardReturnKeyType
{
    Default = 0,
    Done = 1,
    Go = 2,
    Next = 3,
    Search = 4,
    Send = 5,
}
