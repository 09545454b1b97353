/** A phone on its side, also with the keyboard open: what stood at the foot of a page stands beside its content. */
export const lowScreen = '@media (height < 440px) and (width >= 560px)'
