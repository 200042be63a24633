namespace DorvoBrumo.Ads;

/// <summary>Why an ad could not be loaded or shown.</summary>
/// <param name="MediatedCode">The code of the network behind the SDK; -1 and 0 stand for none.</param>
public sealed record AdError(int? Code, string? Message, int MediatedCode = -1, long LatencyMs = 0)
{
    public const int NoFill = 204;
    public const int NotReady = -24;

    public int? MediatedErrorCode => MediatedCode is -1 or 0 ? null : MediatedCode;
}
