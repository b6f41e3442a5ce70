import type { Node } from 'prosemirror-model'
import type { NodeView } from 'prosemirror-view'
import { shallowReactive } from 'vue'
import type { JsonMap } from '#app/base/json.ts'
import { isSame } from '#app/store/merge.ts'
import { formatsIn } from './schema.ts'

const controls = 'button, input, a, video'

/** Where the page has an embed, whose view Vue puts there. */
export class EmbedPlace implements NodeView {
  readonly key = Symbol()
  readonly dom = document.createElement('span')
  /** Where it stands on the page now. */
  readonly position: () => number | undefined
  insert: JsonMap
  formats: JsonMap
  private readonly leave: () => void

  constructor(node: Node, position: EmbedPlace['position'], places: Set<EmbedPlace>) {
    this.position = position
    this.insert = node.attrs.insert
    this.formats = formatsIn(node)
    const place = shallowReactive(this)
    places.add(place)
    this.leave = () => places.delete(place)
    return place
  }

  update(node: Node) {
    if (!isSame(node.attrs.insert, this.insert)) return false
    this.formats = formatsIn(node)
    return true
  }

  /** What is pressed in it is no press on the text. */
  stopEvent({ target }: Event) {
    return target instanceof Element && target.closest(controls) !== null
  }

  ignoreMutation() {
    return true
  }

  destroy() {
    this.leave()
  }
}
