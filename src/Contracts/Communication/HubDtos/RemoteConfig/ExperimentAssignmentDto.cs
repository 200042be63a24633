/*
 * Pairs an experiment's key with a variant's name; GetRemoteConfigResponseDto carries a list of
 * these.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The variant of an experiment that the player is in.</summary>
[MessagePackObject]
public sealed class ExperimentAssignmentDto
{
    public ExperimentAssignmentDto() { }

    /// <summary>
    /// There is no version here, so slot 0 is the key and slot 1 the variant, in argument order.
    /// </summary>
    [SerializationConstructor]
    public ExperimentAssignmentDto(string? experimentKey, string? variantName) =>
        (ExperimentKey, VariantName) = (experimentKey, variantName);

    [Key(0)] public string? ExperimentKey { get; set; }

    [Key(1)] public string? VariantName { get; set; }
}
