namespace Foundation.UIStates;

/// <summary>What a state does to those below it.</summary>
public enum PushMode
{
    Additive = 0,

    /// <summary>Hides what the state directly below shows.</summary>
    HideLast = 1,

    HideAll = 2,
}
