/** Mirrors an icon in right-to-left languages, for arrows and the like: `<ChevronRightRounded sx={mirroredIcon} />`. */
export const mirroredIcon = { '[dir=rtl] &:not([dir=ltr] *)': { scale: '-1 1' } } as const
