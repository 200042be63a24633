namespace Foundation;

/// <summary>A place where settings are kept, asked by <see cref="Config"/> in its order.</summary>
public interface IConfigRepo
{
    /// <summary>The lowest is asked first, and its value hides those of all others.</summary>
    int Order { get; }

    /// <summary>What a write must carry to reach this place.</summary>
    ConfigFlags RequiredFlags { get; }

    /// <summary>What a read must carry to ask this place.</summary>
    ConfigFlags RequiredReadFlags { get; }

    void GetKeys(List<string> keys);
}
