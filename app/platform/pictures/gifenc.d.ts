/** Its entry for browsers is no module, so the module is named itself. */
declare module 'gifenc/dist/gifenc.esm.js' {
  type Palette = number[][]

  interface FrameOptions {
    palette: Palette
    /** In milliseconds. */
    delay: number
    /** How often it plays again: 0 for ever, -1 never. */
    repeat: number
  }

  export function GIFEncoder(): {
    writeFrame(points: Uint8Array, width: number, height: number, options: FrameOptions): void
    finish(): void
    bytes(): Uint8Array<ArrayBuffer>
  }
  export function quantize(rgba: Uint8ClampedArray, colours: number): Palette
  export function applyPalette(rgba: Uint8ClampedArray, palette: Palette): Uint8Array
}
