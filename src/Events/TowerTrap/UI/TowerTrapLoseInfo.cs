using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower's card in the warning.</summary>
public sealed class TowerTrapLoseInfo : TrapLoseInfo<TowerTrapEventController>;
