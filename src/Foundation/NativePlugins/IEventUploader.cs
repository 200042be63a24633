namespace Foundation;

/// <summary>Uploads the event files of a folder in the background, also while the game isn't running.</summary>
public interface IEventUploader
{
    /// <summary>Sees that the uploads run; asking again does no harm.</summary>
    void ScheduleFromGame();
}
