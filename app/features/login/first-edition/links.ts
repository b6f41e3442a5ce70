/**
 * Pairs the label of each agreement with its type, kept literal by `as const`.
 */
export const links = [
  { label: '《模型协议》', type: 'agreement' },
  { label: '《隐私协议》', type: 'privacy_policy' },
] as const
