namespace Core.LiveOps;

/// <summary>The service of an event that warns before a level is given up. Its card is named in its file at-stake.xml.</summary>
public interface IEventAtStake
{
    /// <summary>As the card calls the event.</summary>
    string WarningType { get; }

    /// <summary>Giving up now would cost the player something.</summary>
    bool IsAtStake { get; }
}
