using Foundation.JS;
using Jint;
using Jint.Native;

namespace DorvoBrumo.Ads;

/// <summary>The two scripts: one decides on interstitials, the other on the price floors.</summary>
/// <param name="buildContext">What the scripts are told about the player and the occasion.</param>
sealed class AdScripts(Func<AdOccasion, Dictionary<string, object>> buildContext)
{
    const int DecisionContractVersion = 1;
    const string DecisionFunction = "shouldShowInterstitial";
    const int MaxDecisionTries = 3;

    LaunchScopedJsRuntime? m_decisionScriptRuntime;
    LaunchScopedJsRuntime? m_admonEcpmRuntime;
    Task? m_warmUp;
    bool m_warnedNoScript;

    public bool IsWarmedUp => m_warmUp is { IsCompleted: true };

    /// <summary>For the loading engine.</summary>
    public LaunchScopedJsRuntime? FloorRuntime => m_admonEcpmRuntime;

    /// <summary>Until then, nobody knows whether the game has interstitials.</summary>
    public bool IsInitialized => m_decisionScriptRuntime != null;

    public ScriptIdentity Identity => new(m_decisionScriptRuntime?.Origin, m_decisionScriptRuntime?.Fingerprint);

    /// <summary>Why there is no decision, for a report.</summary>
    public string Fault => m_decisionScriptRuntime != null ? "broken" : "not_built";

    /// <summary>The warm-up uses the same argument types as the real calls, so that the conversions are compiled too.</summary>
    public void WarmUp(JSAsset? floorScript, string[] units)
    {
        string source = SourceOf(floorScript) ?? "";
        m_warmUp = source.Length == 0 ? Task.CompletedTask : Task.Run(() => JS.WarmUp(source, script =>
        {
            object[] shows = [new AdImpressionRecord().ForScripts()];
            var context = new Dictionary<string, object>
            {
                ["adUnits"] = new Dictionary<string, object> { ["rewarded"] = units },
                ["rewarded"] = new Dictionary<string, object> { ["statsLifetime"] = shows },
            };
            MaxCpmEngine.ValidateScript(script);
            script.Invoke("rwdSlots", context);
            script.Invoke("rwdDynFlr", context, 1, 0);
        }));
    }

    /// <summary>Does nothing after the first time.</summary>
    /// <param name="chooseDecision">The script that the options panel has put in place of the decision script.</param>
    /// <param name="chooseFloors">The same for the floor script.</param>
    public void Initialize(
        JSAsset? decisionScript, Func<JSAsset?> chooseDecision, JSAsset? floorScript, Func<JSAsset?> chooseFloors)
    {
        if (IsInitialized) return;
        m_decisionScriptRuntime = new LaunchScopedJsRuntime(
            "interstitial-decision", ReadRemoteDecision(), SourceOf(decisionScript),
            () => SourceOf(chooseDecision()), "SCRIPT_CONTRACT", DecisionContractVersion, [DecisionFunction],
            logException: static exception => Log.Exception(exception), remoteRefresh: ReadRemoteDecision);
        m_admonEcpmRuntime = new LaunchScopedJsRuntime(
            "admon-ecpm", ReadRemoteScriptEnvelope(AppLovinMaxService.AdmonEcpmScriptConfigKey), SourceOf(floorScript),
            () => SourceOf(chooseFloors()), CpmPolicy.ContractVariable, CpmPolicy.ScriptContract,
            CpmPolicy.RequiredFunctions, CpmPolicy.VariantVariable,
            logException: static exception => Log.Exception(exception), validateAndIdentify: MaxCpmEngine.ValidateScript);
    }

    /// <summary>Another decision script has been chosen.</summary>
    public void InvalidateSelection() => m_decisionScriptRuntime?.InvalidateSelection();

    /// <summary>
    /// Calls an optional function of the decision script. Unlike the decision itself, it defaults to true on failure.
    /// </summary>
    public bool BoolOrTrue(string function, string placement)
    {
        try
        {
            if (m_decisionScriptRuntime?.GetEngine() is not { } script) return true;
            return script.GetValue(function).IsUndefined()
                || script.Invoke(function, buildContext(new(0, 0, placement))).ToObject() is not false;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[AppLovinMaxService] " + function + " JS probe failed — defaulting to "
                + "enabled", exception));
            return true;
        }
    }

    /// <summary>Null without a usable script.</summary>
    public (bool Show, string? Reason)? Decide(AdOccasion occasion)
    {
        if (m_decisionScriptRuntime is not { } runtime) return null;
        for (int i = 0; i < MaxDecisionTries && runtime.GetEngine() is { } script; i++)
        {
            try
            {
                return ReadVerdict(script.Invoke(DecisionFunction, buildContext(occasion)));
            }
            catch (Exception exception)
            {
                Log.Exception(new InvalidOperationException("[AppLovinMaxService] interstitial decision JS threw — retiring this "
                    + "source (remote demotes to baked)", exception));
                runtime.RetireActive("decision_runtime_failure");
            }
        }

        if (m_warnedNoScript) return null;
        Log.Error("[AppLovinMaxService] no usable interstitial decision script (asset unassigned / all sources broken) "
            + "— interstitials are OFF (fail-closed)");
        m_warnedNoScript = true;
        return null;
    }

    static string? ReadRemoteDecision() => ReadRemoteScriptEnvelope(AppLovinMaxService.DecisionScriptConfigKey);

    static string? ReadRemoteScriptEnvelope(string key)
    {
        try { return Config.TryGet(key, out string? envelope) ? envelope : null; }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"[AppLovinMaxService] failed to snapshot remote script '{key}'; using baked source", exception));
            return null;
        }
    }

    static string? SourceOf(JSAsset? script) => script != null ? script.Source : null;

    static (bool Show, string? Reason) ReadVerdict(JsValue answer)
    {
        if (answer is not JsObject verdict)
            throw new InvalidDataException("decision returned unexpected shape: " + (answer.ToObject()?.GetType().Name ?? "null"));
        return verdict.Get("show").ToObject() is bool show
            ? (show, verdict.Get("reason").ToObject() as string)
            : throw new InvalidDataException("decision verdict has no boolean 'show' field");
    }
}

/// <summary>The situation that a script decides on.</summary>
readonly record struct AdOccasion(int Level, LevelDifficulty Difficulty, string Placement);
