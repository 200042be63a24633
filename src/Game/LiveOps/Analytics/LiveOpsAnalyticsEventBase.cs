using Core.Economy;
using Core.Shop.Data;

namespace Core.Analytics.LiveOps;

/// <summary>Base of the analytics events for a live event's lifecycle.</summary>
public abstract class LiveOpsAnalyticsEventBase : AnalyticsEvent
{
    protected LiveOpsAnalyticsEventBase(LiveOpsContext ctx, LiveOpsParams? p)
    {
        AddParameter(new("liveops_name", ctx.Name ?? ""));
        AddParameter(new("liveops_id", ctx.InstanceId ?? ""));
        AddParameter(EventParameter.NullableString("lobby_id", ctx.LobbyId));
        AddParameter(EventParameter.NullableString("variant", ctx.Variant));
        AddParameter(EventParameter.NullableString("run_id", ctx.RunId));
        LiveOpsParams.Write(this, LiveOpsParametersObject, p);
    }

    public override bool SendToThirdParty => false;

    public override void PrepareForMetaWrite()
    {
        base.PrepareForMetaWrite();
        AddNestedParameter(LiveOpsParametersObject, new("sample_key", 1));
    }

    protected void AddPopup(string? viewType, string? openMethod, bool hasAnimation, bool isTutorial)
    {
        AddParameter(new("view_type", viewType ?? "main"));
        AddParameter(new("open_method", openMethod ?? "manual"));
        AddParameter(new("has_animation", hasAnimation));
        AddParameter(new("is_tutorial", isTutorial));
    }

    protected void AddRewards(IEnumerable<Reward>? rewards)
    {
        foreach (var (type, amount) in Reward.Aggregate(rewards)) AddParameter(new(ResourceNames.RewardKey(type), amount));
    }

    /// <summary>Adds a sample parameter for every resource type.</summary>
    protected void AddSampleRewards()
    {
        foreach (var type in Enum.GetValues<GameResourceType>()) AddParameter(new(ResourceNames.RewardKey(type), 1));
    }
}
