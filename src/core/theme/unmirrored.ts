/**
 * The name of a style property whose left and right stay as they are in right-to-left languages:
 * `{ [unmirrored('borderRadius')]: '16px 16px 0 16px' }`
 */
export const unmirrored = <P extends string>(property: P) => `/* @noflip */${property}` as const
