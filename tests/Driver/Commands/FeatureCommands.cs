using Core.UI;
using Desktop.Ads;
using DorvoBrumo.Ads;

namespace Driver;

/// <summary>Keeps events, offers and introductions that a script isn't about from opening popups in the middle of it.</summary>
static class FeatureCommands
{
    /// <summary>The journey has no switch, so it gets a ladder that never opens and holds only the first background.</summary>
    const string NoJourney =
        """{"journey_feature_unlock_level":1000000,"journey_milestones":[{"id":"beach","l":1,"k":1,"m":"meta_beach"}]}""";

    const string NoInterstitials =
        """{"body":"var SCRIPT_CONTRACT = 1; function shouldShowInterstitial() { return { show: false }; }"}""";

    const string Introductions = "introductions";

    /// <summary>The settings that switch each feature off. A new event or offer adds its own here.</summary>
    static readonly Dictionary<string, (string Key, string Off)> s_switches = new()
    {
        ["interstitials"] = (AppLovinMaxService.DecisionScriptConfigKey, NoInterstitials),
        ["videos"] = (HouseAdNetwork.BehaviourKey, nameof(HouseAdBehaviour.EndsAtOnce)),
        ["journey"] = ("journey_config", NoJourney),
        ["watch-and-win-offer"] = ("ab_watchandwinoffer_enabled", "0"),
        ["progress-offer"] = ("progress_offer_enabled", "0"),
        ["road-runner"] = ("road_runner_enabled", "0"),
        ["step-offer"] = ("step_offer_enabled", "0"),
        ["welcome-offer"] = ("welcome_offer_enabled", "0"),
        ["daily-reward"] = ("daily_reward_enabled", "0"),
        ["power-play"] = ("power_play_enabled", "0"),
        ["daily-task"] = ("daily_task_enabled", "0"),
        ["one-plus-one-offer"] = ("one_plus_one_offer_enabled", "0"),
        ["push-the-tempo"] = ("push_the_tempo_enabled", "0"),
        ["dart-night"] = ("dart_night_enabled", "0"),
        ["dorvo-choice-offer"] = ("dorvo_choice_offer_enabled", "0"),
        ["dynamic-dorvo-choice-offer"] = ("buy_all_offer_config", """{"dynamic_dorvo_choice_offer_unlock_level":1000000}"""),
        ["invite-friends"] = ("invite_friends_enabled", "0"),
        ["brumo-league"] = ("ab_brumoleague_enabled", "0"),
        ["tower-trap"] = ("tower_trap_enabled", "0"),
        ["welcome-back"] = ("welcome_back_enabled", "0"),
    };

    [Command("only NAMES...", "switches off all events, offers and introductions but these, or with \"none\" all",
        BeforeStart = true)]
    static void Only(Session session, string names)
    {
        string[] kept = [.. names.Split(' ').Except(["none"])], known = [Introductions, .. s_switches.Keys];
        if (kept.Except(known).FirstOrDefault() is { } unknown)
        {
            throw new ScriptException($"{nameof(FeatureCommands)} lists no feature \"{unknown}\"; "
                + $"there are {string.Join(", ", known)}.");
        }

        foreach (var (_, (key, off)) in s_switches.Where(feature => !kept.Contains(feature.Key)))
            SaveCommands.Set(session, key, off);
        if (kept.Contains(Introductions)) return;
        foreach (var subject in Enum.GetValues<TutorialSubject>())
            SaveCommands.Set(session, ObstacleTutorialController.SeenKeyPrefix + subject, "1");
    }
}
