import { random } from '#app/base/random.ts'
import { wrap } from '../painter.ts'

/** Stands for the page in speeds that are meant in pixels. */
const page = { width: 400, height: 800 }

/** Something small that floats over a page, and comes back on the other side. */
export class Drift {
  private x = random()
  private y = random()

  move(x: number, y: number) {
    this.x = wrap(this.x + x / page.width, 1)
    this.y = wrap(this.y + y / page.height, 1)
  }

  /** Its edges are beyond those of the page, which is a container. */
  get translate() {
    return `translate(${(110 * this.x - 5).toFixed(2)}cqw, ${(110 * this.y - 5).toFixed(2)}cqh)`
  }
}
