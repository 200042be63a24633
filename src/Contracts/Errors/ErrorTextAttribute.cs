namespace ZarederIdeve.Contracts.Errors;

/// <summary>What an error code says, as a composite format.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class ErrorTextAttribute(string english, string turkish) : Attribute
{
    public IReadOnlyDictionary<string, string> ByLanguage =>
        new Dictionary<string, string> { ["en"] = english, ["tr"] = turkish };
}
