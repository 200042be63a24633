using System.Text;
using Engine.Device;

namespace Engine.Tests.Device;

public sealed class PreferencesTests : EngineTest
{
    readonly string m_folder = Directory.CreateTempSubdirectory().FullName;

    string FilePath => Path.Combine(m_folder, "preferences.json");

    public override void Dispose()
    {
        Preferences.Reset();
        Directory.Delete(m_folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void Values_reach_the_disk_within_a_second_and_come_back()
    {
        Preferences.Open(FilePath);
        Preferences.SetInt("level", 12);
        Preferences.SetText("name", "Ayşe \"1\"");
        Preferences.SetFloat("volume", 0.1f);
        RunFrames(70);

        Preferences.Open(FilePath);
        Assert.Equal(
            (12, "Ayşe \"1\"", 0.1f), (Preferences.GetInt("level"), Preferences.GetText("name"), Preferences.GetFloat("volume")));
        Assert.Equal(7, Preferences.GetInt("missing", 7));
    }

    [Theory]
    [InlineData("{\"level\": ")]
    [InlineData("{\"level\": \"\u00ff\"}")] // no UTF-8
    [InlineData("{\"level\": \"\\ud800\"}")]
    public void A_damaged_file_is_kept_aside_and_reported(string damaged)
    {
        File.WriteAllText(FilePath, damaged, Encoding.Latin1);
        Preferences.Open(FilePath);
        Assert.False(Preferences.Has("level"));
        Assert.Equal(damaged, File.ReadAllText(FilePath + ".damaged", Encoding.Latin1));
        Assert.Contains("is damaged", Assert.Single(TakeProblems()));
    }

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("calc.exe")]
    [InlineData("javascript:alert(1)")]
    public void Only_pages_are_handed_to_the_system(string address)
    {
        Assert.False(new SystemShell().Open(address));
        TakeProblems();
    }
}
