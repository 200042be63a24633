using System.Globalization;
using System.Text;
using Acornima;
using Jint;
using Jint.Constraints;
using Jint.Native;
using Jint.Native.Function;
using Jint.Runtime;
using Jint.Runtime.Descriptors;
using Jint.Runtime.Interop;
using JsConvert = Jint.Runtime.TypeConverter;

namespace Foundation.JS;

/// <summary>
/// Keeps scripts small. The interpreter checks its limits between statements and in its own long loops, and <see cref="MeteredSource"/>
/// has the memory checked in between. What remains are the built-ins that make something huge of little in a single step: they are
/// removed or replaced here.
/// </summary>
sealed class Sandbox
{
    /// <summary>Limits of one run; they begin anew with each call into the script.</summary>
    const int MaxStatements = 8192;
    const int MaxCallDepth = 32;

    /// <summary>
    /// The shipped scripts use a hundredth of it. It also bounds each text and array, and so what a single step can do with them.
    /// </summary>
    const int MaxAllocatedBytes = 4 << 20;

    const int MaxArrayLength = 1 << 16;

    /// <summary>So many items that a built-in goes through count as a statement.</summary>
    const int ItemsPerStatement = 16;

    /// <summary>
    /// Small nested arrays that share their items grow exponentially when they are flattened or turned into text or JSON. So the
    /// built-ins that call each other for nested items are written in JavaScript, where each call counts.
    /// </summary>
    const string ReplaceBuiltIns = """
        (function (check, guard, join, meter, maxLength) {
          for (const name of Object.getOwnPropertyNames(globalThis))
            if (name.lastIndexOf("Array") > 0 || name === "ArrayBuffer" || name === "ShadowRealm") delete globalThis[name];
          delete Object.getOwnPropertyDescriptors;

          // Most built-ins check nothing, so one that is called for each item could go on for ever.
          for (const name of ["every", "filter", "find", "findIndex", "findLast", "findLastIndex", "flatMap", "forEach", "map",
              "reduce", "reduceRight", "some", "sort", "toSorted"]) {
            const visit = Array.prototype[name];
            Array.prototype[name] = function (by, ...rest) { return visit.call(this, guard(by), ...rest); };
          }
          const from = Array.from;
          Array.from = function (items, by, self) { return from.call(this, items, guard(by), self); };

          String.prototype.repeat = function (count) {
            const text = String(this);
            return "".padEnd(text.length * Math.trunc(count), text);
          };

          String.prototype.concat = function (...texts) { return [this, ...texts].map(String).join(""); };
          String.raw = function (parts, ...values) {
            const texts = Array.from(parts.raw, String);
            return texts.map((text, i) => i < Math.min(values.length, texts.length - 1) ? text + values[i] : text).join("");
          };

          // A replacement that is a function is called for each match, and so the limits are checked.
          const replaceMatches = RegExp.prototype[Symbol.replace];
          const expand = template => function (match, ...groups) {
            const names = typeof groups.at(-1) === "object" ? groups.pop() : undefined, text = groups.pop(), at = groups.pop();
            return replaceMatches.call(/\$(?:([$&`'])|(\d\d?)|<([^>]*)>)/g, template, (mark, sign, number, name) => {
              if (sign) return { "$": "$", "&": match, "`": text.slice(0, at), "'": text.slice(at + match.length) }[sign];
              if (name !== undefined) return names ? names[name] ?? "" : mark;
              if (number > groups.length && number.length > 1) return (groups[number[0] - 1] ?? "") + number[1];
              return number > 0 && number <= groups.length ? groups[number - 1] ?? "" : mark;
            });
          };
          const asFunction = by => {
            if (typeof by === "function") return guard(by);
            const text = String(by);
            return text.includes("$") ? expand(text) : () => text;
          };
          RegExp.prototype[Symbol.replace] = function (text, by) { return replaceMatches.call(this, text, asFunction(by)); };
          for (const name of ["replace", "replaceAll"]) {
            const replace = String.prototype[name];
            String.prototype[name] = function (pattern, by) { return replace.call(this, pattern, asFunction(by)); };
          }

          const concat = Array.prototype.concat;
          Array.prototype.concat = function (...lists) {
            return lists.reduce((all, list) => { all.push(...concat.call([], list)); return all; }, concat.call(this));
          };
          Array.prototype.join = function (separator) {
            if (this.length > maxLength) throw new RangeError("Invalid array length");
            return join(Object(this), separator);
          };
          Array.prototype.flat = function (depth = 1) {
            if (!(depth >= 1)) return this.slice();
            return [].concat(...(depth < 2 ? this : this.map(item => Array.isArray(item) ? item.flat(depth - 1) : item)));
          };
          delete Array.prototype.toLocaleString;
          Error.prototype.toString = function () {
            const [name, message] = [this.name ?? "Error", this.message ?? ""].map(String);
            return name && message ? name + ": " + message : name || message;
          };
          RegExp.prototype.toString = function () { return "/" + this.source + "/" + this.flags; };
          Function.prototype.bind = function (self, ...first) {
            const target = this;
            return function (...rest) { return target.apply(self, [...first, ...rest]); };
          };

          const run = eval;
          globalThis.eval = text => run(typeof text === "string" ? meter(text) : text);
          const compile = function (...parts) {
            const body = parts.pop() ?? "";
            return eval("(function anonymous(" + parts + "\n) {\n" + body + "\n})");
          };
          compile.prototype = Function.prototype;
          globalThis.Function = Function.prototype.constructor = compile;
          for (const other of [async function () {}, function* () {}, async function* () {}])
            delete Object.getPrototypeOf(other).constructor;

          const stringify = JSON.stringify;
          JSON.stringify = function (value, replacer, space) {
            if (typeof replacer === "function")
              return stringify(value, function (key, member) { return replacer.call(this, key, check(key, member)); }, space);
            const text = stringify(value, check, space);
            return text && Array.isArray(replacer) ? stringify(JSON.parse(text), replacer, space) : text;
          };
        })
        """;

    static readonly TimeSpan s_regexTimeout = TimeSpan.FromSeconds(0.25);

    readonly Jint.Engine m_engine;

    /// <summary>The arrays that are being joined, for one that contains itself.</summary>
    readonly Stack<JsValue> m_joining = [];

    readonly MemoryLimitConstraint m_memory;
    readonly JsArray m_nothing;
    int m_items;

    Sandbox(TimeSpan longest)
    {
        m_engine = new Jint.Engine(options =>
        {
            options.Culture = CultureInfo.InvariantCulture;
            options.Constraint(new TimeLimit(longest)).MaxStatements(MaxStatements).LimitMemory(MaxAllocatedBytes);
            options.LimitRecursion(MaxCallDepth).MaxArraySize(MaxArrayLength).RegexTimeoutInterval(s_regexTimeout);
            options.Constraints.StackOverflowGuard = true;
            options.CatchClrExceptions(static exception => exception is JSException);

            // Otherwise an array that is given for a number is first converted whole.
            options.Interop.ValueCoercion = ValueCoercionType.Boolean | ValueCoercionType.Number | ValueCoercionType.String;
        });
        (m_memory, m_nothing) = (m_engine.Constraints.Find<MemoryLimitConstraint>()!, new JsArray(m_engine));
        m_engine.Global.FastSetProperty(MeteredSource.CheckFunction, new PropertyDescriptor(
            new ClrFunction(m_engine, MeteredSource.CheckFunction, (_, arguments) => CheckMemory(arguments)),
            writable: false, enumerable: false, configurable: false));
        m_engine.Evaluate(ReplaceBuiltIns).Call(
            new ClrFunction(m_engine, "check", (_, arguments) => Check(arguments.At(1))),
            new ClrFunction(m_engine, "guard", (_, arguments) => Guard(arguments.At(0))),
            new ClrFunction(m_engine, "join", (_, arguments) => Join(arguments.At(0), arguments.At(1))),
            new ClrFunction(m_engine, "meter", static (_, arguments) => Meter(arguments.At(0).AsString())),
            MaxArrayLength);
    }

    public static Jint.Engine CreateEngine(TimeSpan longest) => new Sandbox(longest).m_engine;

    /// <returns>The value, so that it can stand where a script's own function would look at each value.</returns>
    JsValue Check(JsValue value)
    {
        if (++m_items % ItemsPerStatement == 0) m_engine.Constraints.Check();
        return value;
    }

    /// <returns>The function, with the memory checked after each call; anything else as it is.</returns>
    JsValue Guard(JsValue by) => by is not Function function ? by : new ClrFunction(m_engine, "", (self, arguments) =>
    {
        var result = function.Call(self, arguments);
        m_memory.Check();
        return result;
    });

    /// <summary>For code that a script compiles itself, and whose errors it may catch.</summary>
    static JsValue Meter(string source)
    {
        try { return MeteredSource.Of(source); }
        catch (ParseErrorException exception) { throw new JSException(exception.Message); }
    }

    JsValue CheckMemory(JsValue[] arguments)
    {
        m_memory.Check();
        return arguments.Length > 0 ? arguments[0] : m_nothing;
    }

    JsValue Join(JsValue array, JsValue separator)
    {
        if (m_joining.Contains(array)) return "";
        m_joining.Push(array);
        try
        {
            string between = separator.IsUndefined() ? "," : JsConvert.ToString(separator);
            var text = new StringBuilder();
            double length = JsConvert.ToNumber(array.Get("length"));
            for (int i = 0; i < length; i++)
            {
                var item = Check(array.Get(i));
                if (i > 0) text.Append(between);
                if (!item.IsNull() && !item.IsUndefined()) text.Append(JsConvert.ToString(item));
                m_memory.Check();
            }

            return text.ToString();
        }
        finally
        {
            m_joining.Pop();
        }
    }
}
