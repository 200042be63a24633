using System.Globalization;
using System.Text;
using Jint;
using Jint.Native;
using Jint.Runtime;
using Jint.Runtime.Interop;
using JsConvert = Jint.Runtime.TypeConverter;

namespace Foundation.JS;

/// <summary>
/// Keeps scripts small. The interpreter checks its limits between statements and in its own long loops; built-ins that can grow
/// without end in between are removed or replaced here.
/// </summary>
sealed class Sandbox
{
    /// <summary>Limits of one run; they begin anew with each call into the script.</summary>
    const int MaxStatements = 8192;
    const int MaxCallDepth = 32;

    /// <summary>
    /// The shipped scripts use a hundredth of it. It also bounds each text, and so what a single step can do with one.
    /// </summary>
    const int MaxAllocatedBytes = 4 << 20;

    const int MaxArrayLength = 1 << 16;

    /// <summary>So many items that a built-in goes through count as a statement.</summary>
    const int ItemsPerStatement = 16;

    /// <summary>
    /// An array that holds another one twice, which does so in turn, is small but has no end as text, flat or as JSON. The same
    /// goes for whatever a built-in converts by calling built-ins, so those that can be nested are written in the language itself,
    /// where each call counts.
    /// </summary>
    const string ReplaceBuiltIns = """
        (function (check, join, maxLength) {
          for (const name of Object.getOwnPropertyNames(globalThis))
            if (name.lastIndexOf("Array") > 0 || name === "ArrayBuffer" || name === "ShadowRealm") delete globalThis[name];

          String.prototype.repeat = function (count) {
            const text = String(this);
            return "".padEnd(text.length * Math.trunc(count), text);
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
        m_engine.Evaluate(ReplaceBuiltIns).Call(
            new ClrFunction(m_engine, "check", (_, arguments) => Check(arguments.At(1))),
            new ClrFunction(m_engine, "join", (_, arguments) => Join(arguments.At(0), arguments.At(1))),
            MaxArrayLength);
    }

    public static Jint.Engine CreateEngine(TimeSpan longest) => new Sandbox(longest).m_engine;

    /// <returns>The value, so that it can stand where a script's own function would look at each value.</returns>
    JsValue Check(JsValue value)
    {
        if (++m_items % ItemsPerStatement == 0) m_engine.Constraints.Check();
        return value;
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
            }

            return text.ToString();
        }
        finally
        {
            m_joining.Pop();
        }
    }
}
