/** What an ultrasound scan measures, in centimetres. */
export interface Scan {
  /** Biparietal diameter. */
  bpd?: number
  /** Abdominal circumference. */
  ac?: number
  /** Femur length. */
  fl?: number
  /** Head circumference. */
  hc?: number
}

/** Grams by the Hadlock formula for what was measured; none without `ac` and `fl`. */
export function fetalWeightOf({ bpd, ac, fl, hc }: Scan) {
  if (!ac || !fl) return undefined
  if (bpd && hc) return 10 ** (1.3596 - 0.00386 * ac * fl + 0.0064 * hc + 0.00061 * bpd * ac + 0.0424 * ac + 0.174 * fl)
  if (hc) return 10 ** (1.326 - 0.00326 * ac * fl + 0.0107 * hc + 0.0438 * ac + 0.158 * fl)
  if (bpd) return 10 ** (1.335 - 0.0034 * ac * fl + 0.0316 * bpd + 0.0457 * ac + 0.1623 * fl)
  return 10 ** (1.304 + 0.05281 * ac + 0.1938 * fl - 0.004 * ac * fl)
}
