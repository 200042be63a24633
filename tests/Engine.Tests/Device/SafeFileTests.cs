using Engine.Device;

namespace Engine.Tests.Device;

public sealed class SafeFileTests : EngineTest
{
    [Fact]
    public void A_private_file_is_private_also_where_an_open_one_was_left()
    {
        if (OperatingSystem.IsWindows()) return; // encrypted there instead
        string folder = Directory.CreateTempSubdirectory("toys-").FullName, path = Path.Combine(folder, "secure.json");
        File.WriteAllText(SafeFile.TemporaryPathOf(path), "left by a write that was cut short");
        SafeFile.Replace(path, "secret"u8, isPrivate: true);
        Assert.Equal(("secret", UnixFileMode.UserRead | UnixFileMode.UserWrite), (File.ReadAllText(path), File.GetUnixFileMode(path)));
        Directory.Delete(folder, recursive: true);
    }
}
