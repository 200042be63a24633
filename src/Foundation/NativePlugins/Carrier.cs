namespace Foundation;

/// <summary>The mobile network that a phone is in, as far as the system reports it.</summary>
/// <param name="MccMnc">The network's code: country, then operator.</param>
public readonly record struct Carrier(string? Name, string? MccMnc, string? SimOperator, string? CountryIso);
