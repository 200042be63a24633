using Core.Economy;

namespace Core.LiveOps.ProgressOffer;

/// <param name="Requirement">The wins that reach it, counted from the start of the offer.</param>
public readonly record struct ProgressOfferStage(int Index, int Requirement, IReadOnlyList<Reward> Rewards);
