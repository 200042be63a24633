using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace Server;

/// <summary>Who has invited whom. The first report of a player counts, and the inviter is notified of their progress.</summary>
sealed partial class GameHub
{
    ReferralAttribution? OwnReferral => State.Referrals.Find(each => each.ReferredPlayerId == Session.PlayerId);

    int ReportedLevel => (int?)JsonNode.Parse(Account.Progress ?? "{}")!["level"] ?? 0;

    public async Task<CallResult<ReportReferralAttributionResponseDto>> ReportReferralAttribution(ReportReferralAttributionDto dto)
    {
        var result = await Answer(() =>
        {
            string status = Attribute(dto);
            return new ReportReferralAttributionResponseDto(status, OwnReferral) { Referrer = ReferrerOf(OwnReferral) };
        });
        if (result.Value1 is { Status: "attributed", Attribution: var referral }) await TellReferrer(referral);
        return result;
    }

    public Task<CallResult<GetReferralAttributionResponseDto>> GetReferralAttribution(GetReferralAttributionDto dto) =>
        Answer(() => new GetReferralAttributionResponseDto(OwnReferral) { Referrer = ReferrerOf(OwnReferral) });

    public Task<CallResult<GetRefereeAttributionsResponseDto>> GetRefereeAttributions(GetRefereeAttributionsDto dto) => Answer(() =>
        new GetRefereeAttributionsResponseDto(
        [
            .. State.Referrals.Where(each => each.ReferrerPlayerId == Session.PlayerId && each.UpdatedAt > dto.UpdatedAfter)
                .OrderBy(each => each.UpdatedAt).Take(dto.Limit),
        ]));

    string Attribute(ReportReferralAttributionDto dto)
    {
        if (OwnReferral is { } known)
            return known.ReferrerPlayerId == dto.ReferrerPlayerId
                ? "already_attributed_to_same_referrer" : "already_attributed_to_different_referrer";
        if (dto.ReferrerPlayerId == Session.PlayerId) return "self_referral";
        if (!State.Accounts.ContainsKey(dto.ReferrerPlayerId)) return "invalid_referrer";
        State.Referrals.Add(new ReferralAttribution
        {
            Id = State.NewId("referral"),
            ReferrerPlayerId = dto.ReferrerPlayerId,
            ReferredPlayerId = Session.PlayerId,
            Source = dto.Source,
            CreatedAt = server.Now,
            UpdatedAt = server.Now,
            LevelAtAttribution = ReportedLevel,
        });
        return "attributed";
    }

    /// <summary>Marks the condition that the game's settings name as completed, if the player has won enough levels.</summary>
    /// <returns>Null if nothing has changed.</returns>
    ReferralAttribution? AdvanceReferral()
    {
        var condition = LevelCondition().Match(State.Settings.GetValueOrDefault("invite_friends_config", ""));
        if (!condition.Success || OwnReferral is not { } referral || referral.Progressions!.ContainsKey(condition.Value))
            return null;
        if (ReportedLevel < Math.Max(1, referral.LevelAtAttribution) + int.Parse(condition.Groups[1].ValueSpan)) return null;
        referral.Progressions = new(referral.Progressions) { [condition.Value] = 1 };
        referral.UpdatedAt = (server.Now > referral.UpdatedAt ? server.Now : referral.UpdatedAt).AddMilliseconds(1);
        return referral;
    }

    Task TellReferrer(ReferralAttribution? referral) => referral == null ? Task.CompletedTask : Clients
        .Clients([.. server.Connections
            .Where(each => ((Session)each.Value.Items[nameof(Session)]!).PlayerId == referral.ReferrerPlayerId)
            .Select(each => each.Key)])
        .OnReferralAttributionUpdated(new OnReferralAttributionUpdatedDto(referral));

    [GeneratedRegex(@"win_levels_(\d{1,6})")]
    private static partial Regex LevelCondition();

    ReferralReferrerProfile? ReferrerOf(ReferralAttribution? referral) =>
        State.Accounts.GetValueOrDefault(referral?.ReferrerPlayerId ?? "") is { } referrer ? new(referrer.Player) : null;
}
