-- The last lesson of a grade pays for its station as all others do. Those who passed it before get their biscuits now.
insert or ignore into ledger
select learner, 'biscuit', 10, 'newLevel', lesson, min(time) from runs
where score >= 0.6 and lesson in (
    'bf96e5e8af5b3b0aee08f60f', '73979c66f8e031faaa74518e', '1b5455143298201be515054f', 'bfb3fbea2041389e5797ecb1',
    'a2b044661b91e9df4c20a12e', '17e4c410cf39aacd9d690ba2')
group by learner, lesson;
