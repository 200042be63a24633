/*
 * Sorts what lands by shape; None and Other get resolved again.
 */
namespace Core.Gameplay;

enum LandingShape { None, Box, Cylinder, Other }
