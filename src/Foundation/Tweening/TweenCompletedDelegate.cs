namespace Foundation.Tweening;

/// <summary>Hears of the end of a tween.</summary>
public delegate void TweenCompletedDelegate(in ContextParams context);
