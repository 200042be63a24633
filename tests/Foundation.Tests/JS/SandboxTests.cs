using Engine.Loop;
using Foundation.JS;
using static Foundation.JS.JS;

namespace Foundation.Tests;

public sealed class SandboxTests : StorageTest
{
    /// <summary>Forty small arrays that are a million million numbers when they are written out.</summary>
    const string Nested = "var a = [1]; for (var i = 0; i < 40; i++) a = [a, a]; ";

    const string Long = "var text = 'x'.repeat(200000), list = Array(60000).fill(text); ";

    [Theory]
    [InlineData("for (;;) { try { for (;;) {} } catch (e) {} }")]
    [InlineData("(function deeper() { deeper(); })()")]
    [InlineData("new Array(100000000).fill(1)")]
    [InlineData("var text = 'x'; for (var i = 0; i < 29; i++) text = [text, text].join(''); text.length")]
    [InlineData("'x'.repeat(500000000).toUpperCase()")]
    [InlineData("'x'.padEnd(500000000, 'y')")]
    [InlineData("new Uint8Array(1000000000)")]
    [InlineData("/^(a+)+\\1$/.test('a'.repeat(60) + 'b')")]
    [InlineData(Nested + "String(a)")]
    [InlineData(Nested + "a == 1")]
    [InlineData(Nested + "a.flat(99)")]
    [InlineData(Nested + "JSON.stringify(a)")]
    [InlineData(Nested + "JSON.stringify(a, ['0', '1'])")]
    [InlineData(Nested + "setNumber('js_a', a)")]
    [InlineData("var e = ''; for (var i = 0; i < 40; i++) e = { name: e, message: e, toString: Error.prototype.toString }; e + ''")]
    [InlineData("var o = { toString: function () { return '' + this; } }; '' + o")]
    [InlineData("var text = 'x'.repeat(100000); Array(60000).fill(text).join(text)")]
    [InlineData(Long + "[].concat(...Array(60000).fill(list))")]
    [InlineData(Long + "text.concat(...list)")]
    [InlineData(Long + "String.raw({ raw: list })")]
    [InlineData(Long + "list.map(escape)")]
    [InlineData(Long + "Array(60000).fill(list).map(Object.freeze)")]
    [InlineData(Long + "text.replace(/x/g, Array.prototype.toReversed.bind(list))")]
    [InlineData(Long + "text.replaceAll('x', text)")]
    [InlineData(Long + "text.replace(/x/g, '$`$&')")]
    [InlineData(Long + "text += text, text += text, text += text, text += text, text += text, text += text, text += text")]
    [InlineData(Long + "eval('text += text, '.repeat(20) + 0)")]
    [InlineData(Long + "Function('text += text, '.repeat(20) + 0)()")]
    [InlineData(Long + "text?.padEnd(4e5, text).padEnd(8e5, text).padEnd(2e6, text).padEnd(4e6, text).padEnd(2e7, text)")]
    public void A_script_can_neither_stop_the_game_nor_take_its_memory(string script)
    {
        CreateEngine();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.ThrowsAny<Exception>(() => Load(script + "; 0"));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 50 << 20);
    }

    [Fact]
    public void A_warm_up_reads_answers_as_the_game_does()
    {
        long before = GC.GetTotalAllocatedBytes();
        WarmUp(Nested + "function answer() { return a; }", static script => [script.Invoke("answer")]);
        Assert.InRange(GC.GetTotalAllocatedBytes() - before, 0, 300 << 20);
    }

    [Fact]
    public void The_game_goes_on_after_a_second_even_if_a_script_does_not()
    {
        var clock = (ManualTimeProvider)Time.Provider;
        using var end = new ManualResetEventSlim();
        var engine = CreateEngine().SetValue("hang", () =>
        {
            clock.Advance(TimeSpan.FromSeconds(1));
            end.Wait();
        });
        Assert.Throws<TimeoutException>(() => Run(() => engine.Execute("hang(); setBool('js_late', true)")));
        end.Set();
        Assert.False(Config.Exists("js_late"));
    }

    [Fact]
    public void A_run_hands_over_the_answer_the_failure_and_what_belongs_to_the_main_thread()
    {
        var thread = Thread.CurrentThread;
        Config.AddListener<bool>("js_done", (_, _) => Assert.Same(thread, Thread.CurrentThread));
        var engine = CreateEngine();
        Assert.Equal(new object[] { 1.0, "b" }, Run(() => engine.Evaluate("setBool('js_done', true); [1, 'b']").Read()));
        Assert.True(Config.Get<bool>("js_done"));
        Assert.Equal("no", Assert.ThrowsAny<Exception>(() => Run(() => engine.Evaluate("throw('no')"))).Message);
    }

    [Fact]
    public void A_run_has_room_for_the_deepest_conversion() => Run(() => CreateEngine().Execute("""
        var deep = {}, next = Array.prototype.indexOf;
        for (var i = 0; i < 4000; i++) deep = { valueOf: next, length: { valueOf: next, length: deep } };
        +deep;
        """));

    [Fact]
    public void A_script_cannot_fill_the_save()
    {
        CreateEngine().Execute("try { for (var i = 0; i < 1000; i++) setNumber('js_' + i, i); } catch (e) {}");
        Assert.Equal((true, false), (Config.Exists("js_199"), Config.Exists("js_200")));
        Assert.ThrowsAny<Exception>(() => CreateEngine().Execute("setStr('js_0', 'x'.repeat(5000))"));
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
    [InlineData("String([1, [2, null, [3]], 'x']) + [1, 2].join(' - ')", "1,2,,3,x1 - 2")]
    [InlineData("var ring = [1]; ring.push(ring, 2); ring + ''", "1,,2")]
    [InlineData("[1, [2, [3, [4]]]].flat(2).length + [[1], 2].flat().length", "6")]
    [InlineData("JSON.stringify({ a: [1, { b: 2 }], c: 3 }, ['a', 'b'])", """{"a":[1,{"b":2}]}""")]
    [InlineData("JSON.stringify([1, 2], (key, value) => key === '0' ? undefined : value)", "[null,2]")]
    [InlineData("[new TypeError('bad'), /a/gi, Math.max.bind(null, 5)(3)].join()", "TypeError: bad,/a/gi,5")]
    [InlineData("'a.b'.replaceAll('.', '[$`$&$\\']') + 'ab'.replace(/(a)(?<last>b)/, '$2$1$3$$$<last>')", "a[a.b]bba$3$b")]
    [InlineData("'a'.concat(1, null) + [1].concat([2], 3) + String.raw`\\n${4}`", "a1null1,2,3\\n4")]
    [InlineData("eval('1 + 1') + new Function('a', 'b', 'return a * b')(2, 3) + (() => 1)?.()", "9")]
    [InlineData("eval('1 +')", "Unexpected end of input (1:4)")]
    [InlineData("assert(false, 'no')", "no")]
    public void A_script_reads_settings_but_no_credentials_and_writes_only_its_own(string expression, string outcome)
    {
        Config.Set("lives", "5");
        Config.Set("firebase_id_token", "secret");
        Assert.Equal(outcome, CreateEngine().Evaluate($"try {{ {expression} }} catch (error) {{ error.message }}").ToString());
    }
}
