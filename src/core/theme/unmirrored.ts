/**
 * Marks a style property that must not be mirrored in right-to-left languages:
 * `{ [unmirrored('borderRadius')]: '16px 16px 0 16px' }`
 */
export const unmirrored = <P extends string>(property: P) => `/* @noflip */${property}` as const
