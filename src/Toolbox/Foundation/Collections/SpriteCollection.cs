/*
 * Closes the generic list asset over sprites, adding no members.
 */
using Engine.Drawing;

namespace Foundation.Collections;

public sealed class SpriteCollection : Collection<Sprite>;
