namespace Foundation.Tweening;

/// <summary>Called when a tween ends.</summary>
public delegate void TweenCompletedDelegate(in ContextParams context);
