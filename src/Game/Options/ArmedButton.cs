namespace Core.Options;

/// <summary>Guards a button that destroys something: it acts on the third press, and closing the panel disarms it.</summary>
public sealed class ArmedButton
{
    const int PressesToAct = 3;

    public ArmedButton() => DebugConsole.VisibilityChanged += isVisible => Presses = isVisible ? Presses : 0;

    public int Presses { get; private set; }

    public int PressesLeft => PressesToAct - Presses;

    /// <summary>For the row beside the button.</summary>
    public string Describe(string atRest = "press 3x") => Presses == 0 ? atRest : $"{Presses}/{PressesToAct}";

    /// <summary>True when it is time to act.</summary>
    public bool Press()
    {
        Presses = (Presses + 1) % PressesToAct;
        return Presses == 0;
    }
}
