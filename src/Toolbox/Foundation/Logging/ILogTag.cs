namespace Foundation;

/// <summary>An owner that names its own tag for the log.</summary>
public interface ILogTag
{
    string LogTag { get; }
}
