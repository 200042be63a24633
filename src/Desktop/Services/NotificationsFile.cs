using System.Text.Json;
using Engine.Device;
using Engine.Loop;
using Foundation;

namespace Desktop.Services;

/// <summary>Stands in for the system's notifications: what is planned is written to a file, and nothing is shown.</summary>
public sealed class NotificationsFile : SilentNotifications
{
    static readonly JsonWriterOptions s_readable = new() { Indented = true };

    public static string FilePath => Path.Combine(App.DataFolder, "notifications.json");

    public override void Schedule(LocalNotification notification)
    {
        base.Schedule(notification);
        Save();
    }

    public override void Cancel(int id)
    {
        base.Cancel(id);
        Save();
    }

    public override void CancelAll()
    {
        base.CancelAll();
        Save();
    }

    void Save()
    {
        try
        {
            if (Scheduled.Count == 0) File.Delete(FilePath);
            else Write();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{FilePath} can't be written: {e.Message}");
        }
    }

    void Write()
    {
        using var file = File.Create(FilePath);
        using var json = new Utf8JsonWriter(file, s_readable);
        json.WriteStartArray();
        foreach (var notification in Scheduled.OrderBy(static each => each.Time))
        {
            json.WriteStartObject();
            json.WriteNumber("id", notification.Id);
            json.WriteString("time", notification.Time);
            json.WriteString("channel", notification.Channel);
            json.WriteString("title", notification.Title);
            json.WriteString("text", notification.Text);
            json.WriteEndObject();
        }

        json.WriteEndArray();
    }
}
