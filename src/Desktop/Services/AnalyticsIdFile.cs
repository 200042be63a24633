using System.Text;
using Engine.Device;
using Engine.Loop;
using Foundation;

namespace Desktop.Services;

/// <summary>Keeps the player's analytics id in a file of its own beside the save.</summary>
public sealed class AnalyticsIdFile : IAnalyticsPlugin
{
    static string FilePath => Path.Combine(App.DataFolder, "analytics-id.txt");

    public string? GetTalvenId() => File.Exists(FilePath) ? File.ReadAllText(FilePath).Trim() : null;

    public void SetTalvenId(string talvenId)
    {
        if (talvenId != GetTalvenId()) SafeFile.Replace(FilePath, Encoding.UTF8.GetBytes(talvenId));
    }

    public AppSetAnswer GetAppSetId() => AppSetAnswer.None;
}
