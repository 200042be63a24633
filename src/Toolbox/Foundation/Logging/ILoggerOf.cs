namespace Foundation;

/// <summary>The logger of one class of owners.</summary>
public interface ILogger<T> : ILogger;
