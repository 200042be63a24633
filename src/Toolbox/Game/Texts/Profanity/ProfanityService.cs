namespace Talven.Backend.Common;

/// <summary>Offers the checks of a <see cref="ProfanityAnalyzer"/>, which is built when it is first needed.</summary>
public sealed class ProfanityService : Service<ProfanityService>
{
    ProfanityAnalyzer? m_analyzer;

    ProfanityAnalyzer Analyzer => m_analyzer ??= new ProfanityAnalyzer();

    public bool IsProfaneIdentifier(string? identifier, out string? profanity) =>
        Analyzer.IsProfaneIdentifier(identifier, out profanity);

    public bool IsProfaneSentence(string? sentence, out string? profanity) => Analyzer.IsProfaneSentence(sentence, out profanity);
}
