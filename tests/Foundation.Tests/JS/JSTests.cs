using static Foundation.JS.JS;

namespace Foundation.Tests;

public sealed class JSTests : StorageTest
{
    [Theory]
    [InlineData("getNumber('lives') + 1", "6")]
    [InlineData("getStr('firebase_id_token')", "Key not found: firebase_id_token")]
    [InlineData("keyExists('firebase_id_token')", "false")]
    [InlineData("getBool(null)", "Key cannot be null")]
    [InlineData("setStr('js_note', 'kept'), getStr('js_note')", "kept")]
    [InlineData("setStr('js_note', null)", "Value cannot be null")]
    [InlineData("setNumber('lives', 9)", "Key must start with 'js_'")]
    [InlineData("assert('x', 'yes'), assert('', 'no')", "no")]
    [InlineData("eval('1 + 1') + 0.5", "2.5")]
    [InlineData("for (;;) { try { for (;;); } catch (error) {} }", "StatementsCountOverflowException")]
    [InlineData("(function deeper() { deeper(); })()", "RecursionDepthOverflowException")]
    [InlineData("for (var text = 'x'; ;) text += text", "MemoryLimitExceededException")]
    [InlineData("new Array(100000000).fill(1)", "MemoryLimitExceededException")]
    [InlineData("/^(a+)+$/.test('a'.repeat(60) + 'b')", "RegexMatchTimeoutException")]
    public void A_script_reads_settings_but_no_credentials_and_always_ends(string script, string outcome)
    {
        Config.Set("lives", "5");
        Config.Set("firebase_id_token", "secret");
        string actual;
        try { actual = CreateEngine().Evaluate($"try {{ {script} }} catch (error) {{ error.message }}").ToString(); }
        catch (Exception exception) { actual = exception.GetType().Name; }
        Assert.Equal(outcome, actual);
    }
}
