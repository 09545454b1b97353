export const text = 'Rarely seen'
