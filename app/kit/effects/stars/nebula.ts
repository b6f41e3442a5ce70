import { between, random } from '#app/base/random.ts'

/** A coloured cloud that ends in nothing, as the style of an element. */
export function newNebula() {
  const radius = between(20, 60)
  const opacity = between(0.05, 0.15)
  const outer = between(0, 360).toFixed()
  const colors = [
    `hsl(${between(0, 360).toFixed()} 70% 50% / ${opacity})`,
    `hsl(${outer} 80% 40% / ${0.3 * opacity}) 70%`,
    `hsl(${outer} 80% 40% / 0)`,
  ]
  return {
    left: `${100 * random() - radius}%`,
    top: `${70 * random()}%`,
    width: `${2 * radius}%`,
    background: `radial-gradient(closest-side, ${colors.join(', ')})`,
  }
}
