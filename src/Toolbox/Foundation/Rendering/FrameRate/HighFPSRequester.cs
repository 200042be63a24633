namespace Foundation.Rendering;

/// <inheritdoc cref="FPSRequester"/>
public sealed class HighFPSRequester() : FPSRequester(FPSMode.High);
