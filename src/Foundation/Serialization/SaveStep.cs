namespace Foundation;

/// <summary>A transaction: the changes from <see cref="JsonSaveFile.BeginStep"/> to the disposal are saved together.</summary>
public readonly struct SaveStep(JsonSaveFile file) : IDisposable
{
    public void Dispose() => file?.EndStep();
}
