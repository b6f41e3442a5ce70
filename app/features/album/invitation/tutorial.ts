import { showCoachMark } from '#app/kit/overlay/coach-mark.ts'
import type { OverlayDialogController } from '#app/kit/overlay/dialog.ts'
import AlbumWords from './AlbumWords.vue'
import ButtonWords from './ButtonWords.vue'

type Find = () => HTMLElement | undefined

/** Shows a new user what the album is, and where it opens from then on. */
export const showTutorial = (invitation: Find, galleryButton: Find, createController: (guide: OverlayDialogController) => void) =>
  showCoachMark(
    [
      { target: invitation, view: AlbumWords },
      { target: galleryButton, view: ButtonWords, isRound: true },
    ],
    { createController },
  )
