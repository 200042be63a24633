namespace Desktop.Store;

/// <summary>How the <see cref="StandInStore"/> answers a purchase.</summary>
public enum StoreBehaviour
{
    /// <summary>Shows its sheet, and the player decides.</summary>
    Ask,

    /// <summary>Takes the payment without asking.</summary>
    Accept,
    Refuse,

    /// <summary>The payment waits for <see cref="StandInStore.ApproveDeferred"/>.</summary>
    Defer,

    /// <summary>Takes the payment, and says so ten seconds later.</summary>
    Late,

    /// <summary>Takes the payment, and says so twice.</summary>
    Twice,

    /// <summary>Takes the payment, and says so only at the next start.</summary>
    Never,

    /// <summary>Throws when it is asked to sell.</summary>
    Broken,

    /// <summary>Doesn't connect at all.</summary>
    Unavailable,
}
