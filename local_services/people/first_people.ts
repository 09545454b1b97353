/** The two users who can sign in from the start, for tests and by hand. Every service can add data for them. */
export const coach = {
  id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e01',
  mobile: '+989120000001',
  name: 'نیلوفر رستمی',
}

export const athlete = {
  id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e02',
  mobile: '+989120000002',
  name: 'آرش کریمی',
}

/** A simulated person, who answers the messages that she gets. Nobody can sign in as her. */
export const friend = {
  id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e03',
  name: 'مینا احمدی',
  userName: 'mina',
  bio: 'همین‌جا زندگی می‌کنم؛ برایم بنویس!',
}
