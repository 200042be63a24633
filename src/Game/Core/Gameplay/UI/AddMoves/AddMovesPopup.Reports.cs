/*
 * Collects the popup's visible state into one impression and passes the player's choices on to the
 * level controller; without a controller nothing is sent. ReportImpression reads which buttons and
 * offers are active, so it has to run after these have been set up.
 */
using System.Text.Json;
using Core.Economy;
using Core.LiveOps;
using Core.Shop.Data;

namespace Core.Gameplay.UI;

/// <summary>Reports to analytics what was offered and what the player chose.</summary>
public sealed partial class AddMovesPopup
{
    bool IsOnEventWarning
    {
        // True when the popup's object is the event warning for a lost level or sits anywhere
        // below it.
        get
        {
            var warning = UIController.Instance != null ? UIController.Instance.GetEventWarningUI(EventWarningSurface.Lose) : null;
            return warning != null && (Owner == warning || Owner.IsBelow(warning));
        }
    }

    /// <summary>
    /// Only the first page's product is named, however many pages the carousel has.
    /// </summary>
    string? OfferedProductId => m_egoPages is [var first, ..] ? first.Sku : IsCardShown ? m_levelEndOfferView!.ProductId : null;

    static void ReportClick(PlayOnDecision decision, bool? hadEnoughCoins = null)
    {
        if (LevelController.Instance != null) LevelController.Instance.NotifyPlayOnClick(decision, hadEnoughCoins);
    }

    static List<string?> EventsAtStake() => [.. EventWarningService.Instance.CurrentEvents.Select(NameOf)];

    /// <summary>
    /// Turns a name such as TeamRace into team_race.
    /// </summary>
    static string NameOf(string type) => JsonNamingPolicy.SnakeCaseLower.ConvertName(type);

    void ReportImpression()
    {
        if (LevelController.Instance == null) return;
        // Price and number of balls are reported only while the coin button is active; otherwise
        // they stay null.
        bool isWarning = IsOnEventWarning, forCoins = m_actionButton.Owner.ActiveSelf;
        LevelController.Instance.NotifyPlayOnImpression(new PlayOnOffer
        {
            Surface = isWarning ? PlayOnSurface.EventWarning : PlayOnSurface.AddMoves,
            WarningEvents = isWarning ? EventsAtStake() : null,
            CoinPrice = forCoins ? m_currentPrice : null,
            MovesOffered = forCoins ? m_currentAddMoveCount : null,
            CoinBalance = EconomyService.Instance.GetBalance(GameResourceType.Coin),
            RewardedOffered = IsRewardedContinueShown,
            RewardedUsesLeft = RewardedContinueAllowance.UsesLeftForAnalytics,
            RewardedMovesOffered = IsRewardedContinueShown ? m_rewardedMoveCount : null,
            IapOfferShown = IsLevelEndOfferShown,
            IapProductId = OfferedProductId,
            IapMovesOffered = IsLevelEndOfferShown ? m_currentAddMoveCount : null,
        });
    }
}
