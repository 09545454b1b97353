/** For icons that point along the way of reading, such as arrows: `<ChevronRightRounded sx={mirroredIcon} />`. */
export const mirroredIcon = { '[dir=rtl] &:not([dir=ltr] *)': { scale: '-1 1' } } as const
