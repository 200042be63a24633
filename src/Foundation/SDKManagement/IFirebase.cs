namespace Foundation;

/// <summary>The products of Firebase that the game uses.</summary>
public interface IFirebase
{
    IFirebaseAnalytics Analytics { get; }
}
