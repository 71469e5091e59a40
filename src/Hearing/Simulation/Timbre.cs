/*
 * Picks the synthesis in SynthPlayer: summed sines for Voice, otherwise a PluckedString.
 */
namespace Vesk.Hearing;

public enum Timbre
{
    Guitar,
    Ukulele,
    Piano,
    Voice,
}
