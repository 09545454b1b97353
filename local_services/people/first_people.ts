/** The two who are there from the start. Every service may give them data of its own. */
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

/** She lives in the services and answers what she is written; nobody signs in as her. */
export const friend = {
  id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e03',
  name: 'مینا احمدی',
  userName: 'mina',
  bio: 'همین‌جا زندگی می‌کنم؛ برایم بنویس!',
}
