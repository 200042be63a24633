using Desktop.Ads;
using DorvoBrumo.Ads;

namespace Driver;

/// <summary>Keeps the events and offers that a script isn't about from opening their popups in the middle of it.</summary>
static class FeatureCommands
{
    /// <summary>The journey has no switch, so it gets a ladder that never opens and holds only the first background.</summary>
    const string NoJourney =
        """{"journey_feature_unlock_level":1000000,"journey_milestones":[{"id":"beach","l":1,"k":1,"m":"meta_beach"}]}""";

    const string NoInterstitials =
        """{"body":"var SCRIPT_CONTRACT = 1; function shouldShowInterstitial() { return { show: false }; }"}""";

    /// <summary>The settings that switch each feature off.</summary>
    static readonly Dictionary<string, (string Key, string Off)> s_switches = new()
    {
        ["interstitials"] = (AppLovinMaxService.DecisionScriptConfigKey, NoInterstitials),
        ["videos"] = (HouseAdNetwork.BehaviourKey, nameof(HouseAdBehaviour.EndsAtOnce)),
        ["journey"] = ("journey_config", NoJourney),
        ["video-ladder"] = ("ab_watchandwinoffer_enabled", "0"),
        ["progress-offer"] = ("progress_offer_enabled", "0"),
        ["streak-ladder"] = ("road_runner_enabled", "0"),
        ["step-offer"] = ("step_offer_enabled", "0"),
        ["welcome-offer"] = ("welcome_offer_enabled", "0"),
        ["daily-cards"] = ("daily_reward_enabled", "0"),
        ["race"] = ("power_play_enabled", "0"),
        ["daily-tasks"] = ("daily_task_enabled", "0"),
        ["one-plus-one"] = ("one_plus_one_offer_enabled", "0"),
        ["spin-board"] = ("push_the_tempo_enabled", "0"),
        ["darts"] = ("dart_night_enabled", "0"),
        ["choice-offer"] = ("dorvo_choice_offer_enabled", "0"),
        ["themed-choice"] = ("buy_all_offer_config", """{"dynamic_dorvo_choice_offer_unlock_level":1000000}"""),
        ["invites"] = ("invite_friends_enabled", "0"),
        ["league"] = ("ab_brumoleague_enabled", "0"),
        ["tower"] = ("tower_trap_enabled", "0"),
        ["comeback-gift"] = ("welcome_back_enabled", "0"),
    };

    [Command("only NAMES...", "switches all events and offers off but these, such as: only darts race, or: only none", BeforeStart = true)]
    static void Only(Session session, string names)
    {
        string[] kept = [.. names.Split(' ').Except(["none"])];
        if (kept.Except(s_switches.Keys).FirstOrDefault() is { } unknown)
            throw new ScriptException($"There is no feature \"{unknown}\"; there are {string.Join(", ", s_switches.Keys)}.");
        foreach (var (_, (key, off)) in s_switches.Where(feature => !kept.Contains(feature.Key))) SaveCommands.Set(session, key, off);
    }
}
