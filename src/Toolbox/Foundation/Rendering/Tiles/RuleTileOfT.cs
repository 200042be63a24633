namespace Foundation.Rendering;

/// <summary>A tile whose rules have conditions of their own, beyond "the same" and "another".</summary>
/// <typeparam name="TNeighbor">Names the numbers in <see cref="RuleTile.TilingRule.Neighbors"/>.</typeparam>
public abstract class RuleTile<TNeighbor> : RuleTile where TNeighbor : struct, Enum;
