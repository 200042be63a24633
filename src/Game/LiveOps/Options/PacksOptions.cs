using System.Text;
using Core.AssetPacks;
using Core.LiveOps;
using Engine.UI;

namespace Core.Options;

/// <summary>Fetches and checks the packs of events and offers. All answers go to the log.</summary>
sealed class PacksOptions : DebugOptions
{
    const string Cdn = "CDN";

    [Option(Cdn)]
    public void Log_Cdn_Path()
    {
        Log.Message("RemoteLoadPath: " + AddressablePathHelper.RemoteLoadPath);
        Log.Message(
            $"CDN base: effective={AddressablePathHelper.EffectiveBaseUrl} override={AddressablePathHelper.IsOverrideActive} "
            + $"fallbackForced={AddressablePathHelper.IsFallbackForced}");
        Log.Message($"Bundle cache: {BundleCache.Root} ({BundleCache.Size} bytes used)");
    }

    [Option(Cdn)]
    public void Check_All_Labels_Downloaded()
    {
        foreach (var pack in LiveOpsAssetService.Instance.Packs) CheckLabel(pack.AssetLabel);
    }

    [Option(Cdn)]
    public void Clear_Bundle_Cache() =>
        Log.Message(
            $"Bundle cache cleared: {BundleCache.TryClear()} (fails if bundles are in use — restart and clear first thing)");

    /// <summary>Three rows for each pack, such as Download_DartNight.</summary>
    [Option(Cdn)]
    static IEnumerable<OptionRow> PackRows() => LiveOpsAssetService.Instance.Packs.SelectMany(static pack =>
    {
        string name = string.Concat(pack.FeatureKey.Split('_').Select(static word => char.ToUpperInvariant(word[0]) + word[1..]));
        return new[]
        {
            OptionRow.Button($"Download_{name}", $"Download {name}", () => DownloadLabelAsync(pack.AssetLabel).Forget()),
            OptionRow.Button($"Check_{name}_Downloaded", $"Check {name} Downloaded", () => CheckLabel(pack.AssetLabel)),
            OptionRow.Button($"{name}_Gate_Report", $"{name} Gate Report", () => Log.Message(GateReport(name, pack))),
        };
    });

    static void CheckLabel(string label) =>
        Log.Message($"{label} downloaded: {CDNAssetService.Instance.AreLabelDependenciesDownloadedBlocking(label)}");

    static async Promise DownloadLabelAsync(string label)
    {
        Log.Message($"Downloading label {label}...");
        bool success = await CDNAssetService.Instance.EnsureLabelDependenciesDownloadedAsync(label, retryOnDataProcessError: true);
        Log.Message($"Download {label}: {(success ? "SUCCESS" : "FAILED")}");
    }

    /// <summary>All that decides whether a feature's button is seen.</summary>
    static string GateReport(string name, EventAssetPack pack)
    {
        var feature = Service.Services.OfType<ILiveOpsFeature>().FirstOrDefault(each => each.FeatureKey == pack.FeatureKey);
        var report = new StringBuilder($"[{name} gate]\nRemoteLoadPath: {AddressablePathHelper.RemoteLoadPath}\n");
        report.AppendLine($"{name}Service: {(feature != null ? "OK" : "MISSING")}");
        if (feature != null)
        {
            report.AppendLine(
                $"  enabled={feature.IsFeatureEnabled} level={PlayerLevel.Value} unlocked={feature.IsUnlocked} "
                + $"hasActiveEvent={feature.HasActiveEvent}{feature.GateDetails}");
        }

        report.AppendLine($"IsEventReady({pack.FeatureKey}): {LiveOpsAssetService.IsReady(pack.FeatureKey)}");
        report.AppendLine($"label downloaded: {CDNAssetService.Instance.AreLabelDependenciesDownloadedBlocking(pack.AssetLabel)}");
        var button = Scenes.FindComponents<ILiveOpsPrioritizedButton>(includeInactive: true)
            .FirstOrDefault(each => feature != null && each.PrioritySource == feature) as Component;
        if (button == null) return report.AppendLine($"Button_{name}: NOT FOUND IN SCENE").ToString();

        var root = button.Owner;
        report.AppendLine($"Button_{name}: activeInHierarchy={root.IsActive} canvasGroupAlpha={CanvasGroup.AlphaOf(root):0.##}");
        if (root.TryGet(out Rect? rect)) report.AppendLine($"  rect={SizeOf(rect)} pos={root.Position} scale={root.LossyScale}");
        report.AppendLine($"  parentCanvas={DescribeCanvas(Canvas.Of(root))}");
        for (var above = root.Parent; above != null; above = above.Parent)
        {
            if (!above.ActiveSelf) report.AppendLine($"  INACTIVE ancestor: {above.Name}");
        }

        DumpChildren(root, report, "  ", depth: 3);
        return report.ToString();
    }

    static string SizeOf(Rect rect) => $"{rect.Width}x{rect.Height}";

    static string DescribeCanvas(Canvas? canvas) => canvas == null ? "NONE"
        : $"{canvas.Owner.Name} enabled={canvas.Enabled} cam={(canvas.Camera != null ? canvas.Camera.Owner.Name : "null")} "
            + $"order={canvas.Order}";

    static void DumpChildren(SceneObject parent, StringBuilder into, string indent, int depth)
    {
        if (depth < 1) return;
        foreach (var child in parent.Children)
        {
            into.Append($"{indent}{child.Name} active={child.ActiveSelf}");
            if (child.TryGet(out Rect? rect)) into.Append($" rect={SizeOf(rect)}");
            if (child.TryGet(out Image? image))
            {
                string sprite = !image.Enabled ? "disabled" : image.Sprite != null ? image.Sprite.Name : "NULL-SPRITE";
                into.Append($" img={sprite} a={image.Color.A:0.##}");
            }

            DumpChildren(child, into.AppendLine(), indent + "  ", depth - 1);
        }
    }
}
