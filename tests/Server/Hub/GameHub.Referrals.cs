using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace Server;

/// <summary>Who has invited whom. The first report of a player counts.</summary>
sealed partial class GameHub
{
    ReferralAttribution? OwnReferral => State.Referrals.Find(each => each.ReferredPlayerId == Session.PlayerId);

    public async Task<CallResult<ReportReferralAttributionResponseDto>> ReportReferralAttribution(ReportReferralAttributionDto dto)
    {
        var result = await Answer(() =>
        {
            string status = Attribute(dto);
            return new ReportReferralAttributionResponseDto(status, OwnReferral) { Referrer = ReferrerOf(OwnReferral) };
        });
        if (result.Value1 is { Status: "attributed", Attribution: var referral })
            await Clients.Others.OnReferralAttributionUpdated(new OnReferralAttributionUpdatedDto(referral));
        return result;
    }

    public Task<CallResult<GetReferralAttributionResponseDto>> GetReferralAttribution(GetReferralAttributionDto dto) =>
        Answer(() => new GetReferralAttributionResponseDto(OwnReferral) { Referrer = ReferrerOf(OwnReferral) });

    public Task<CallResult<GetRefereeAttributionsResponseDto>> GetRefereeAttributions(GetRefereeAttributionsDto dto) => Answer(() =>
        new GetRefereeAttributionsResponseDto(
        [
            .. State.Referrals.Where(each => each.ReferrerPlayerId == Session.PlayerId && each.UpdatedAt > dto.UpdatedAfter)
                .Take(dto.Limit),
        ]));

    string Attribute(ReportReferralAttributionDto dto)
    {
        if (OwnReferral is { } known)
            return known.ReferrerPlayerId == dto.ReferrerPlayerId ? "already_attributed_to_same_referrer" : "already_attributed";
        if (dto.ReferrerPlayerId == Session.PlayerId) return "self_referral";
        if (!State.Accounts.ContainsKey(dto.ReferrerPlayerId)) return "referrer_not_found";
        State.Referrals.Add(new ReferralAttribution
        {
            Id = State.NewId("referral"),
            ReferrerPlayerId = dto.ReferrerPlayerId,
            ReferredPlayerId = Session.PlayerId,
            Source = dto.Source,
            CreatedAt = server.Now,
            UpdatedAt = server.Now,
            LevelAtAttribution = Account.SavedNumber("level"),
        });
        return "attributed";
    }

    ReferralReferrerProfile? ReferrerOf(ReferralAttribution? referral) =>
        State.Accounts.GetValueOrDefault(referral?.ReferrerPlayerId ?? "") is { } referrer ? new(referrer.Player) : null;
}
