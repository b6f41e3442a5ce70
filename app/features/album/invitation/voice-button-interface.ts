/** A page that points at the button beside its field, which opens the album. */
export interface VoiceButtonInterface {
  photoGalleryButtonKey?: HTMLElement
}
