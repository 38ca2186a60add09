/** Users who can sign in to the sample data, with their initial passwords. */
export const sampleUsers = [
  { tenant: 'acme', email: 'asha@acme.co', password: 'asha-works', role: 'Administrator' },
  { tenant: 'acme', email: 'vikram@acme.co', password: 'vikram-works', role: 'Manager' },
  { tenant: 'acme', email: 'meera@acme.co', password: 'meera-works', role: 'User' },
  { tenant: 'acme', email: 'imran@acme.co', password: 'imran-works', role: 'Technician' },
  { tenant: 'orchid', email: 'nisha@orchid.co', password: 'nisha-works', role: 'Administrator' },
  { tenant: 'pellix', email: 'leela@pellix.co', password: 'leela-works', role: 'Administrator' },
  { tenant: 'dormant', email: 'rohan@dormant.co', password: 'rohan-works', role: 'Administrator' },
  { tenant: 'admin', email: 'owner@mirovane.co', password: 'owner-works', role: 'Platform owner' },
  { tenant: 'admin', email: 'tara@mirovane.co', password: 'tara-works', role: 'Author of templates' },
]
