namespace Foundation;

/// <summary>Knows whether the player asked the phone to save its battery.</summary>
public interface IPowerPlugin
{
    bool IsPowerSaveMode { get; }
}
