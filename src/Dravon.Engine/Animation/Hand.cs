/*
 * Tells Limbs.Reach which arm to bend; anything but Left means the right.
 */
namespace Dravon.Engine;

public enum Hand
{
    Left,
    Right,
}
