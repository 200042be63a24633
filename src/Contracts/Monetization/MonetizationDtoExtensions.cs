using ZarederIdeve.Contracts.Communication.HubDtos;

namespace ZarederIdeve.Contracts.Monetization;

/// <summary>Copies conditions between their two forms. Children that are null are left out.</summary>
public static class MonetizationDtoExtensions
{
    public static Condition? ToModel(this ConditionDto? dto) => dto == null ? null : new()
    {
        Node = dto.Node,
        Children = dto.Children?.Select(ToModel).OfType<Condition>().ToList(),
        Requirement = dto.Requirement.ToModel(),
    };

    public static ConditionDto? ToDto(this Condition? model) => model == null ? null : new()
    {
        Node = model.Node,
        Children = model.Children?.Select(ToDto).OfType<ConditionDto>().ToList(),
        Requirement = model.Requirement.ToDto(),
    };

    public static Requirement? ToModel(this RequirementDto? dto) =>
        dto == null ? null : new() { Item = dto.Item, Op = dto.Op, Value = dto.Value, SubValue = dto.SubValue };

    public static RequirementDto? ToDto(this Requirement? model) =>
        model == null ? null : new() { Item = model.Item, Op = model.Op, Value = model.Value, SubValue = model.SubValue };
}
