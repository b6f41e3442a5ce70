export { getColorForIntensity, HeatIntensity } from './heat/intensity.ts'
