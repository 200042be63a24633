/*
 * Closes the generic observer over float, adding nothing to it.
 */
namespace Foundation;

public sealed class FloatObserver : BaseObserver<float, FloatVariable>;
