export const text = `More of ${import.meta.env.TAVORA_VERSION}`
