using static Foundation.JS.JS;

namespace Foundation.Tests;

public sealed class SandboxTests : StorageTest
{
    [Theory]
    [InlineData("for (;;) { try { for (;;) {} } catch (e) {} }")]
    [InlineData("(function deeper() { deeper(); })()")]
    [InlineData("new Array(100000000).fill(1)")]
    [InlineData("var text = 'x'; for (var i = 0; i < 29; i++) text = [text, text].join(''); text.length")]
    [InlineData("'x'.repeat(500000000).toUpperCase()")]
    [InlineData("'x'.padEnd(500000000, 'y')")]
    [InlineData("new Uint8Array(1000000000)")]
    [InlineData("/^(a+)+\\1$/.test('a'.repeat(60) + 'b')")]
    public void A_script_can_neither_stop_the_game_nor_take_its_memory(string script)
    {
        var engine = CreateEngine();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.ThrowsAny<Exception>(() => engine.Execute(script + "; 0"));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 300 << 20);
    }

    [Theory]
    [InlineData("getNumber('lives') + 1", "6")]
    [InlineData("setStr('js_note', 'kept'), getStr('js_note')", "kept")]
    [InlineData("setNumber('lives', 9)", "Key must start with 'js_'")]
    [InlineData("setStr('js_note', null)", "Value cannot be null")]
    [InlineData("getBool(null)", "Key cannot be null")]
    [InlineData("getStr('firebase_id_token')", "Key not found: firebase_id_token")]
    [InlineData("keyExists('firebase_id_token')", "false")]
    [InlineData("'ab'.repeat(2) + [1].length", "abab1")]
    [InlineData("assert(false, 'no')", "no")]
    public void A_script_reads_settings_but_no_credentials_and_writes_only_its_own(string expression, string outcome)
    {
        Config.Set("lives", "5");
        Config.Set("firebase_id_token", "secret");
        Assert.Equal(outcome, CreateEngine().Evaluate($"try {{ {expression} }} catch (error) {{ error.message }}").ToString());
    }
}
