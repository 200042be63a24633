namespace Foundation;

/// <summary>Changes that belong together, from <see cref="JsonSaveFile.BeginStep"/> to the disposal.</summary>
public readonly struct SaveStep(JsonSaveFile file) : IDisposable
{
    public void Dispose() => file?.EndStep();
}
