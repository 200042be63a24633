namespace Foundation;

/// <summary>Uploads the event files of a folder in the background, also while the game isn't running.</summary>
public interface IEventUploader
{
    /// <summary>Makes sure that uploads are scheduled. Idempotent.</summary>
    void ScheduleFromGame();
}
