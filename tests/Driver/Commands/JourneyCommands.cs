using Core.LiveOps.Journey;

namespace Driver;

/// <summary>The journey and the menu's backgrounds.</summary>
static class JourneyCommands
{
    [Command("journey select ID", "puts a background that the player owns on the menu")]
    static void Select(Session session, string id)
    {
        var result = MetaBackgroundService.Instance.TrySelect(id);
        if (result != MetaSelectResult.Success) throw new ScriptException($"The background {id} can't be selected: {result}.");
        session.RunFrame();
    }

    [Command("journey settle", "pays the rungs of levels that were skipped, which the screen would show one by one")]
    static void Settle(Session session)
    {
        JourneyService.Instance.ClaimAllPending();
        session.RunFrame();
    }

    [Topic("journey", "paidThrough, background", OnRequest = true)]
    static object Journey() =>
        new { PaidThrough = JourneyService.Instance.AnimatedThroughLevel, Background = MetaBackgroundService.Instance.ActiveId };
}
