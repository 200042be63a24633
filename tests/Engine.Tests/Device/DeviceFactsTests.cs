using Engine.Device;

namespace Engine.Tests.Device;

public sealed class DeviceFactsTests : IDisposable
{
    static readonly string[] s_variables = ["LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"];

    readonly string?[] m_before = [.. s_variables.Select(Environment.GetEnvironmentVariable)];

    public void Dispose() => Set(m_before);

    [Theory]
    [InlineData("tr", null, null, null, "tr_TR.UTF-8", "tr-TR")]
    [InlineData("en", null, null, null, "C.UTF-8", "en")]
    [InlineData("tr", "tr:en_GB:en", null, null, "en_US.UTF-8", "tr")] // as Linux desktops set a language apart from the country
    [InlineData("pt", "", "", "pt_BR@latin", "en_US", "pt-BR")]
    public void Texts_come_in_the_language_of_the_desktop(
        string language, string? list, string? all, string? messages, string? lang, string culture)
    {
        Set(list, all, messages, lang);
        var facts = new DeviceFacts();
        Assert.Equal((language, culture), (facts.Language, facts.Culture));
    }

    static void Set(params string?[] values)
    {
        foreach (var (name, value) in s_variables.Zip(values)) Environment.SetEnvironmentVariable(name, value);
    }
}
