namespace Engine.Device;

/// <summary>The system's dialog for rating the game.</summary>
public interface IReviews
{
    /// <summary>The system decides whether it shows anything.</summary>
    /// <param name="onEnded">Called once, on the main thread; false if the system knows no reviews or failed.</param>
    void Request(Action<bool> onEnded);
}
