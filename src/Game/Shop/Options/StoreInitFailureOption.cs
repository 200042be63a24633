namespace Core.Options;

/// <summary>How the attempts to connect to the store are made to fail.</summary>
public enum StoreInitFailureOption
{
    Off = 0,
    FailFast = 1,
    Silent = 2,
}
