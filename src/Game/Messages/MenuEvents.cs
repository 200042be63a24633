namespace Core.Events;

/// <summary>The main menu is there and its cover has faded.</summary>
public readonly struct GameInitializedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The main menu, which was shown, is hidden.</summary>
public readonly struct MainSceneDisabledEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The menu is shown again after a level.</summary>
public readonly struct ReturnFromLevelEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The player has taken the rewards of an event's results.</summary>
public readonly struct RewardsClaimedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>Asks the menu to turn to the home page.</summary>
public readonly struct HomeOpenRequestEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>Asks the menu to turn to the shop page.</summary>
public readonly struct ShopOpenRequestEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The shop has closed over the main menu.</summary>
public readonly struct ReturnFromShopEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The popup that starts a level is open.</summary>
public readonly struct LevelPlayPopupShownEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The player starts the level.</summary>
public readonly struct LevelPlayPopupActionButtonClickedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>The player closes the popup that starts a level.</summary>
public readonly struct LevelPlayPopupExitButtonClickedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>One of the menu's own flows begins.</summary>
public readonly struct MainSequenceStartedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>One of the menu's own flows has ended.</summary>
public readonly struct MainSequenceFinishedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>Asks the elements of the menu to animate out.</summary>
public struct UIAnimateOutRequestEvent : IEvent
{
    public readonly bool IsConsumed => false;

    /// <inheritdoc cref="UIAnimateInRequestEvent.SourceId"/>
    public string? SourceId { get; set; }

    public bool Instant { get; set; }

    /// <inheritdoc cref="UIAnimateInRequestEvent.Edges"/>
    public UIEdge Edges { get; set; }
}

/// <summary>Elements of the menu come back in.</summary>
public struct UIAnimateInRequestEvent : IEvent
{
    public readonly bool IsConsumed => false;

    /// <summary>The requester: an element that several have hidden returns only when all of them have released it.</summary>
    public string? SourceId { get; set; }

    /// <summary>Animates in regardless of other requesters.</summary>
    public bool ClearAllSources { get; set; }

    public bool Instant { get; set; }

    public float Duration { get; set; }

    /// <summary>The edges whose elements are affected; all if none is given.</summary>
    public UIEdge Edges { get; set; }
}

/// <summary>The edges of the screen from which the menu's elements come in.</summary>
[Flags]
public enum UIEdge : byte
{
    None = 0,
    Top = 1,
    Bottom = 2,
    Right = 4,
    Left = 8,
    All = Top | Bottom | Right | Left,
}
