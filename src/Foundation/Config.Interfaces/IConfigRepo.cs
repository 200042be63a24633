namespace Foundation;

/// <summary>A store of settings. <see cref="Config"/> queries its repositories in order.</summary>
public interface IConfigRepo
{
    /// <summary>Repositories are read in ascending order; the first value found wins.</summary>
    int Order { get; }

    /// <summary>The flags that a write must have to reach this repository.</summary>
    ConfigFlags RequiredFlags { get; }

    /// <summary>The flags that a read must have to consult this repository.</summary>
    ConfigFlags RequiredReadFlags { get; }

    void GetKeys(List<string> keys);
}
