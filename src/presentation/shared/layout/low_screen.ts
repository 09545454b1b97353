/** Matches a phone in landscape, even with the keyboard open. There, the foot of a page is shown beside its content. */
export const lowScreen = '@media (height < 440px) and (width >= 560px)'
