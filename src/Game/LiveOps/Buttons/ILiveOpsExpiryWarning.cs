namespace Core.LiveOps;

/// <summary>An offer whose button warns shortly before its end; see <see cref="LiveOpsExpiryWarning"/>.</summary>
public interface ILiveOpsExpiryWarning
{
    bool ShowsExpiryWarning { get; }

    /// <summary>Saves the running round's id as dismissed.</summary>
    void AcknowledgeExpiryWarning();
}
