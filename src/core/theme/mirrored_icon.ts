/** For icons that point along the way of reading, such as arrows: `<ChevronRightRounded sx={mirroredIcon} />`. */
export const mirroredIcon = { '&:dir(rtl)': { scale: '-1 1' } } as const
