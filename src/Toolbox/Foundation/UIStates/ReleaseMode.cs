namespace Foundation.UIStates;

/// <summary>What becomes of a screen that no state shows any more.</summary>
public enum ReleaseMode
{
    DoNotReleaseOnHide = 0,
    ReleaseOnHide = 1,

    /// <summary>For large ones, whose memory is wanted back at the next good moment.</summary>
    ReleaseOnHideWithForcedUnload = 2,
}
