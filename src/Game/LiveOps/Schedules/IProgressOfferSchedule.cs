namespace Core.LiveOps;

/// <summary>When a repeating event or offer is open. Times are Unix milliseconds.</summary>
public interface IProgressOfferSchedule
{
    ProgressOfferWindow Resolve(long nowMs);
}
