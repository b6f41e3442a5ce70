import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { Lifetime } from '#app/base/lifetime.ts'
import { onDrag } from '#app/kit/gesture.ts'
import { Fingers, isFree, type FingersHearer, type Size } from './fingers.ts'

/** Keeps what lies around the element from following the same fingers. */
const keepDrag = { claims: ({ target }: { target: Element }) => isFree(target), move() {}, end() {} }

interface Hearer extends FingersHearer {
  /** Told at first and whenever the element's size changes. */
  fit(size: Size): void
}

/** All fingers on the element are the hearer's. */
export function useFingers(element: Readonly<Ref<HTMLElement | null>>, hearer: Hearer) {
  const life = new Lifetime()
  onMounted(() => {
    const { value } = element
    const measure = () => hearer.fit({ width: value!.clientWidth, height: value!.clientHeight })
    const size = new ResizeObserver(measure)
    size.observe(value!)
    measure()
    life.own(() => size.disconnect())
    life.own(onDrag(value!, keepDrag))
    life.own(new Fingers(hearer).listen(value!))
  })
  onBeforeUnmount(() => life.close())
}
