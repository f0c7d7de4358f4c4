return 'The valley is open.'
