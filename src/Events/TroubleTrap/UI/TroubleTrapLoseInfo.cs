using Core.LiveOps.Traps;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The crossing's card in the warning.</summary>
public sealed class TroubleTrapLoseInfo : TrapLoseInfo<TroubleTrapEventController>;
